#include "BFLAYOUT/clslayout.h"

#include "BFLAYOUT/clsado.h"
#include "BFLAYOUT/survey/opensurvey.h"
#include "BFLAYOUT/survey/schema.h"
#include "BFLAYOUT/window/frmlayout.h"
#include "platform/boxes/boxes.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// Closing a file helps only where its folder can be written.
bool isInUse(const Error &failure, const QString &file)
{
    return failure.number == Error::FileAlreadyOpen
        || (failure.number == Error::PermissionDenied && QFileInfo(QFileInfo(file).absolutePath()).isWritable());
}

bool userClosesFile(const QString &file)
{
    const Box box{.text = u"Please close %1 first, then click <OK>"_s.arg(file),
        .icon = Icon::Exclamation,
        .buttons = Buttons::OkCancel,
        .title = u"File Opened"_s};
    return dialogs().ask(box) == Answer::Ok;
}

}

clsLayout::clsLayout() = default;

clsLayout::~clsLayout() = default;

void clsLayout::letGo(const QString &file)
{
    try {
        Database::release(file);
    } catch (const Error &) {
        // in the midst of a transaction
    }
}

void clsLayout::setDBFileName(const QString &path)
{
    const QString previous = std::exchange(m_fileName, path);
    if (previous == path)
        return;
    letGo(previous);
    m_saved = m_shown = {};
    m_ownSurvey.reset();
    Q_EMIT SiteSurveyDBNameChange();
}

void clsLayout::CreateDB()
{
    if (m_fileName.isEmpty())
        throw Error::own(0, u"Database filename not set"_s);
    if (DBPassword.isEmpty()) // the file would not be encrypted
        throw Error::own(0, u"Database password not set"_s);

    CreateBlankDB();
    Database database(m_fileName, DBPassword);
    createSurveyTables(database);
}

/// Never goes on with the old file: the rows of two sites would mix.
void clsLayout::CreateBlankDB()
{
    for (;;) {
        try {
            return Database::create(m_fileName, DBPassword);
        } catch (const Error &failure) {
            if (!isInUse(failure, m_fileName) || !userClosesFile(m_fileName))
                throw;
        }
    }
}

bool clsLayout::InsertRecord(const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent)
{
    return writeRecord(sDBFileName, insertStatement(tblName, fldNameAndContent));
}

bool clsLayout::UpdateRecord(
    const QString &sDBFileName, const QString &tblName, const QStringList &fldNameAndContent, const QString &sCondition)
{
    return writeRecord(sDBFileName, updateStatement(tblName, fldNameAndContent, sCondition));
}

bool clsLayout::writeRecord(const QString &file, const std::optional<RecordStatement> &statement)
{
    if (!statement)
        return false;
    try {
        execute(file.isEmpty() ? clsADO::defaultDatabase() : file, *statement);
        return true;
    } catch (const Error &failure) {
        if (!isFaultOfStatement(failure))
            throw;
        return false;
    }
}

void clsLayout::execute(const QString &file, const RecordStatement &statement)
{
    if (m_switchingCpu && m_survey && file == m_fileName) {
        m_survey->edit(statement.sql, statement.values);
        return;
    }
    Database(file, DBPassword).execute(statement.sql, statement.values);
    if (file != m_fileName)
        return;
    m_saved.isBehind = true;
    if (!m_survey || !m_survey->isReplaced())
        m_shown.isBehind = true;
}

void registerLayoutLibrary()
{
    registerComponent(LayoutClassId, [] { return new clsLayout; });
    registerComponent(u"zvLayout80.clsADO"_s, [] { return new clsADO; });
}
