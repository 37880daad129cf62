#include "app/common/state/partcodes.h"
#include "data/makedatabase/databases.h"
#include "data/makedatabase/expressions.h"
#include "data/makedatabase/rules.h"
#include "data/makedatabase/texts.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <QCoreApplication>
#include <QCryptographicHash>
#include <QRegularExpression>
#include <QScopeGuard>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

const QString Constants = u"constants.tsv"_s;
const QString Madefrom = u"ZVFiles/madefrom"_s; ///< tells the files that the reference data was last made from
const QString Accepted = u"ZVFiles/accepted"_s; ///< what looks wrong and is right, as the owner has said

const QStringList databaseNames{u"ZVMain80"_s, u"ZVScripts80"_s, u"ZVQBEngCode"_s, u"ZvRelease"_s};

/// The files that the program reads.
QStringList targetsOf(const Sources &sources)
{
    QStringList targets{u"Config/"_s + Constants};
    for (const QString &name : databaseNames)
        targets.append(u"ZVFiles/%1.mdb"_s.arg(name));
    for (const QString &name : sources.keys())
        if (name.startsWith(u"Config/") || name.startsWith(u"help/"))
            targets.append(name);
    return targets;
}

/// Also of another program like this, which may make other databases of the same files.
QByteArray currentDigest(const Sources &sources)
{
    const QByteArray program = readWholeFile(QCoreApplication::applicationFilePath());
    return digestOf(sources) + QCryptographicHash::hash(program, QCryptographicHash::Sha1).toHex();
}

bool isMade(const QDir &output, const QStringList &targets, const QByteArray &digest)
{
    const auto exists = [&](const QString &target) { return output.exists(target); };
    return output.exists(Madefrom) && readWholeFile(output.filePath(Madefrom)) == digest
        && std::ranges::all_of(targets, exists);
}

void write(const QDir &folder, const QString &name, const QByteArray &content)
{
    const QString path = folder.filePath(name);
    QDir().mkpath(QFileInfo(path).path());
    writeWholeFile(path, content);
}

void copyTexts(const Sources &sources, const QDir &folder)
{
    for (auto file = sources.begin(); file != sources.end(); ++file)
        if (file.key().startsWith(u"Config/"))
            write(folder, file.key(), textOf(*file));
        else if (file.key().startsWith(u"help/"))
            write(folder, file.key(), readWholeFile(file->path));
}

/// What stands where a part code belongs and can be none, whatever its form.
QStringList wrongPartCodes(const SourceFile &source, const TableFile &table)
{
    const auto isPrefix = [](const QStringList &row) { return row.first() == u"PartCodePrefix"; };
    const QString prefix = std::ranges::find_if(table.rows, isPrefix)->value(1);
    const QString fault =
        u"a part code begins with \"%1\" (PartCodePrefix) and holds neither PRI nor DTI"_s.arg(prefix);
    QStringList wrong;
    for (qsizetype i = 0; i < table.rows.size(); ++i) {
        if (!table.rows[i].first().contains(QRegularExpression(u"Code|Prefix$"_s)))
            continue;
        for (const QString &code : table.rows[i].value(1).split(u';', Qt::SkipEmptyParts))
            if (!code.startsWith(prefix) || code.contains("PRI"_L1) || code.contains("DTI"_L1))
                wrong.append(cellFault(source, i + 2, u"value"_s, code, fault));
    }
    QStringList faults;
    addFaults(faults, wrong);
    return faults;
}

/// Checks the part codes as the program does when it starts.
void copyConstants(const SourceFile &source, const QDir &folder)
{
    const TableFile table = readTable(source);
    QString text;
    for (const QStringList &row : table.rows)
        text += row.join(u'\t') + u'\n';
    write(folder, u"Config/"_s + Constants, text.toUtf8());
    try {
        PartCodes::fromFile(folder.filePath(u"Config/"_s + Constants));
    } catch (const Error &error) {
        const QStringList words = error.description.split(u' ');
        const auto wrong =
            std::ranges::find_if(table.rows, [&](const QStringList &row) { return words.contains(row.first()); });
        if (wrong == table.rows.end())
            throw Error(error.number, replaceAll(error.description, Constants, source.shown));
        if (wrong->first() != u"PartCodePrefix")
            refuse(wrongPartCodes(source, table));
        refuse({cellFault(source, wrong - table.rows.begin() + 2, u"value"_s, wrong->value(1),
            u"%1 needs the form %2"_s.arg(wrong->value(0), wrong->value(2)))});
    }
}

QList<DatabaseSource> databaseSources()
{
    const QString password = secret(u"databasepassword"_s);
    QList<DatabaseSource> databases;
    for (const QString &name : databaseNames)
        databases.append({name, name == databaseNames.last() ? QString() : password});
    return databases;
}

/// Throws unless the owner says on the terminal that all this is right.
void askOwner(const QStringList &doubts)
{
    if (!isatty(STDERR_FILENO) || tcgetpgrp(STDIN_FILENO) != getpgrp()) // in the background it would stand still
        refuse(doubts + QStringList(u"If it is right as it is, start ./run.sh in a terminal, and say so there."_s));

    std::fprintf(stderr, "%s\nIs this right as it is? Type y to start with it, or only Enter to stop: ",
        doubts.join(u'\n').toUtf8().constData());
    std::string answer;
    std::getline(std::cin, answer);
    if (!answer.starts_with('y') && !answer.starts_with('Y'))
        throw Error(Error::InvalidArgument, u"Nothing has been changed."_s);
}

/// Real tables hold rows that look wrong and that no order needs. Only their owner can tell, and he is asked once: a
/// new slip must not drown in what he has accepted.
void confirm(const QList<QStringList> &doubts, const Sources &sources, const QDir &output)
{
    const QByteArray before = output.exists(Accepted) ? readWholeFile(output.filePath(Accepted)) : QByteArray();
    const QStringList lines = QString::fromUtf8(before).split(u'\n');
    const QSet<QString> accepted(lines.begin(), lines.end());
    QStringList open;
    QStringList told;
    for (QStringList ofOneKind : doubts) {
        ofOneKind.removeIf([&](const QString &doubt) { return accepted.contains(doubt); });
        open += ofOneKind;
        addFaults(told, ofOneKind);
    }
    if (open.isEmpty())
        return;
    askOwner(told + missingCopies(sources, told));
    write(output, Accepted, before + open.join(u'\n').toUtf8() + '\n');
}

void makeDatabases(const Sources &sources, const QDir &folder, const QDir &output)
{
    folder.mkpath(u"ZVFiles"_s);
    const QString files = folder.filePath(u"ZVFiles"_s);
    const QList<DatabaseSource> databases = databaseSources();
    QStringList faults;
    for (const DatabaseSource &database : databases)
        faults += makeDatabase(sources, database, files + u'/' + database.name + u".mdb"_s);
    refuse(faults);

    const BrokenRules rules = brokenRules(sources, databases, files);
    confirm(rules.cells + brokenExpressions(sources, databases, files), sources, output);
    confirm(rules.lackingRows, sources, output); // wrong cells can be the reason
    for (const DatabaseSource &database : databases)
        Database::release(files + u'/' + database.name + u".mdb"_s);
}

/// Makes everything in a folder beside, and puts it in place when all is well.
void makeReferenceData(const Sources &sources, const QDir &output, const QByteArray &digest)
{
    QDir unfinished(output.filePath(u"referencedata.new"_s));
    const auto cleanUp = qScopeGuard([&] { unfinished.removeRecursively(); });
    unfinished.removeRecursively();
    // No user's own keys: the program is delivered with the installed ones.
    setFolders(unfinished.path(), unfinished.path());
    copyTexts(sources, unfinished);
    refuse(brokenKeys(sources[u"Config/keys.ini"_s]) + brokenScriptLines(sources[u"Config/ZV_SCRIPT80.TXT"_s]));
    copyConstants(sources[Constants], unfinished);
    makeDatabases(sources, unfinished, output);

    QFile::remove(output.filePath(Madefrom));
    for (const QString &target : targetsOf(sources)) {
        QDir().mkpath(QFileInfo(output.filePath(target)).path());
        replaceFile(output.filePath(target), unfinished.filePath(target));
    }
    write(output, Madefrom, digest);
}

}

/// makedatabase EXAMPLES OUTPUT [OWN]: makes the program's reference databases, and copies its text files, unless they
/// are made of the same contents. A file in the folder OWN takes the place of the example with its name.
int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() < 3) {
        std::fputs("makedatabase EXAMPLES OUTPUT [OWN]\n", stderr);
        return 2;
    }
    try {
        const Sources sources = findSources(QDir(arguments[1]), arguments.value(3));
        const QDir output(arguments[2]);
        const QByteArray digest = currentDigest(sources);
        if (isMade(output, targetsOf(sources), digest))
            return 0;
        makeReferenceData(sources, output, digest);
        std::printf("%s\n", originOf(sources).toUtf8().constData());
    } catch (const Error &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
