#include "data/makedatabase/sources.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QCryptographicHash>
#include <QDirIterator>
#include <QRegularExpression>
#include <QStringDecoder>

using namespace Qt::StringLiterals;

namespace {

/// Names within the folder. Hidden files and old copies do not count: editors and version control leave some.
QStringList filesIn(const QDir &folder)
{
    QStringList names;
    QDirIterator files(folder.absolutePath(), QDir::Files, QDirIterator::Subdirectories | QDirIterator::FollowSymlinks);
    while (files.hasNext())
        names.append(folder.relativeFilePath(files.next()));
    names.removeIf([](const QString &name) { return name.endsWith(u'~'); });
    names.sort();
    return names;
}

/// The owner may replace these; the others belong to the program.
bool isReferenceData(const QString &name)
{
    static const QRegularExpression form(u"^(constants\\.tsv|Config/.+|help/.+|\\w+/\\w+\\.tsv)$"_s);
    return form.match(name).hasMatch();
}

QString unknownFile(const QString &shown, const QString &name, const Sources &examples)
{
    const QString baseName = QFileInfo(name).baseName(); // spreadsheets save "Unicode text" as .txt
    const QStringList names = examples.keys();
    const auto meant = std::ranges::find_if(names, [&](const QString &example) {
        return isReferenceData(example) && QFileInfo(example).baseName().compare(baseName, Qt::CaseInsensitive) == 0;
    });
    return shown + u": there is no example of this name in data"_s
        + (meant == names.end() ? u""_s : u"; is %1 meant?"_s.arg(*meant));
}

bool hasOwnFiles(const Sources &sources)
{
    return std::ranges::any_of(sources, &SourceFile::isOwn);
}

/// Spreadsheets put quotation marks around a cell that holds some, or a comma, and double those within.
bool isWrapped(const QString &cell)
{
    const QString within = cell.mid(1).chopped(1);
    const bool needsIt = within.contains(u"\"\""_s) || within.contains(u',');
    return needsIt && cell.startsWith(u'"') && cell.endsWith(u'"') && !replaceAll(within, u"\"\""_s, {}).contains(u'"');
}

/// A cell that a person has typed shows that the marks belong to the values.
bool isWrappedBySpreadsheet(const QList<QStringList> &rows)
{
    if (rows.first().first().startsWith(u'"'))
        return true; // around all texts, the names of the columns too
    return std::ranges::all_of(rows, [](const QStringList &cells) {
        return std::ranges::all_of(cells, [](const QString &cell) { return !cell.contains(u'"') || isWrapped(cell); });
    });
}

void unwrap(QList<QStringList> &rows)
{
    for (QStringList &cells : rows)
        for (QString &cell : cells)
            if (cell.startsWith(u'"'))
                cell = replaceAll(cell.mid(1).chopped(1), u"\"\""_s, u"\""_s);
}

bool isBlank(const QStringList &cells)
{
    return std::ranges::all_of(cells, [](const QString &cell) { return cell.isEmpty(); });
}

/// UTF-8, or what the mark at its beginning tells.
QString readText(const SourceFile &file)
{
    const QByteArray bytes = readWholeFile(file.path);
    QStringDecoder decoder(QStringConverter::encodingForData(bytes).value_or(QStringConverter::Utf8));
    const QString text = decoder(bytes);
    if (!decoder.hasError())
        return withLineBreaks(text);
    const qsizetype line = text.first(text.indexOf(QChar::ReplacementCharacter)).count(u'\n') + 1;
    throw Error(Error::InvalidArgument, u"%1:%2: this is not UTF-8"_s.arg(file.shown, QString::number(line)));
}

}

Sources findSources(const QDir &examples, const QString &ownFolder)
{
    Sources sources;
    for (const QString &name : filesIn(examples))
        if (isReferenceData(name) || name.endsWith(u"/schema.sql"))
            sources.insert(name, {examples.filePath(name), examples.dirName() + u'/' + name});
    if (ownFolder.isEmpty())
        return sources;

    const QDir own(ownFolder);
    QStringList faults;
    for (const QString &name : filesIn(own)) {
        const SourceFile file{own.filePath(name), own.dirName() + u'/' + name, true};
        if (isReferenceData(name) && sources.contains(name))
            sources.insert(name, file);
        else
            faults.append(unknownFile(file.shown, name, sources));
    }
    refuse(faults);
    if (hasOwnFiles(sources)) // to correct the examples would not be his
        for (auto file = sources.begin(); file != sources.end(); ++file)
            file->shown = own.dirName() + u'/' + file.key();
    return sources;
}

QByteArray digestOf(const Sources &sources)
{
    QCryptographicHash digest(QCryptographicHash::Sha1);
    for (const SourceFile &file : sources) {
        const QByteArray content = readWholeFile(file.path);
        digest.addData(file.shown.toUtf8() + '\n' + QByteArray::number(content.size()) + '\n');
        digest.addData(content);
    }
    return digest.result().toHex();
}

QString originOf(const Sources &sources)
{
    static const QRegularExpression telling(u"(\\.tsv|/ZV_SCRIPT80\\.TXT|/keys\\.ini)$"_s);
    QStringList own;
    QStringList examples;
    for (auto file = sources.begin(); file != sources.end(); ++file)
        if (const QString name = QFileInfo(file.key()).fileName().remove(u".tsv"_s); file->isOwn)
            own.append(name);
        else if (file.key().contains(telling))
            examples.append(name);
    if (own.isEmpty())
        return u"All tables, the script and the keys are examples."_s;
    return u"Your own: %1. Still examples: %2."_s.arg(
        own.join(u", "_s), examples.isEmpty() ? u"none"_s : examples.join(u", "_s));
}

TableFile readTable(const SourceFile &file)
{
    QList<QStringList> rows;
    const QString text = readText(file);
    for (const QString &line : text.split(u'\n'))
        rows.append(line.split(u'\t'));
    if (text.contains(u'"') && isWrappedBySpreadsheet(rows))
        unwrap(rows);
    while (rows.size() > 1 && isBlank(rows.last()))
        rows.removeLast();

    TableFile table{rows.takeFirst(), rows};
    while (table.columns.size() > 1 && table.columns.last().isEmpty())
        table.columns.removeLast();
    return table;
}

QByteArray textOf(const SourceFile &file)
{
    QByteArray text = readWholeFile(file.path);
    if (text.contains('\0'))
        throw Error(Error::InvalidArgument, file.shown + u": this is no plain text"_s);
    if (text.startsWith("\xEF\xBB\xBF"))
        text.remove(0, 3);
    if (!text.endsWith('\n'))
        text.append('\n');
    return text.replace("\r\n", "\n").replace('\n', "\r\n");
}

QString cellFault(
    const SourceFile &file, qsizetype line, const QString &column, const QString &value, const QString &fault)
{
    return u"%1:%2: %3 is \"%4\": %5"_s.arg(file.shown, QString::number(line), column, value, fault);
}

SourceFile blamed(SourceFile file, const SourceFile &other)
{
    if (other.isOwn && !file.isOwn)
        file.shown = u"%1: in %2"_s.arg(other.shown, file.path);
    return file;
}

void addFaults(QStringList &all, const QStringList &ofOneKind)
{
    constexpr qsizetype Enough = 10;
    all += ofOneKind.mid(0, Enough);
    if (ofOneKind.size() > Enough)
        all += u"... and %1 more of this kind"_s.arg(ofOneKind.size() - Enough);
}

QStringList missingCopies(const Sources &sources, const QStringList &faults)
{
    if (!hasOwnFiles(sources))
        return {};
    QStringList copies;
    for (const SourceFile &file : sources) {
        const auto isNamed = [&](const QString &fault) { return fault.startsWith(file.shown + u':'); };
        if (!file.isOwn && std::ranges::any_of(faults, isNamed))
            copies.append(u"%1 is not there yet: begin with a copy of %2"_s.arg(file.shown, file.path));
    }
    return copies;
}

void refuse(const QStringList &faults)
{
    if (!faults.isEmpty())
        throw Error(Error::InvalidArgument, faults.join(u'\n'));
}
