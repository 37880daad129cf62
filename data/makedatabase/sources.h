#pragma once

#include <QDir>
#include <QMap>
#include <QString>
#include <QStringList>

/// A file of the reference data: an example, or the owner's in its place.
struct SourceFile {
    QString path;
    QString shown; ///< as messages name it: "own/ZVMain80/GENERIC.tsv", also before the owner has one
    bool isOwn = false;
};

/// By name within the folder: "ZVMain80/GENERIC.tsv".
using Sources = QMap<QString, SourceFile>;

/// All files, the owner's in place of the examples. Throws for one of his that takes no example's place.
Sources findSources(const QDir &examples, const QString &ownFolder);

/// Tells these files from any others. Their dates do not count.
QByteArray digestOf(const Sources &sources);

/// Which tables, script and keys are the owner's, and which are still examples.
QString originOf(const Sources &sources);

/// A table as its file holds it.
struct TableFile {
    QStringList columns;
    QList<QStringList> rows; ///< row n stands in line n + 2
};

/// One tab between cells. What a spreadsheet puts around them is taken off.
TableFile readTable(const SourceFile &file);

/// A text file as the program reads it: its lines end with CR LF.
QByteArray textOf(const SourceFile &file);

/// "own/ZVMain80/GENERIC.tsv:5: CPU is "x": ..."
QString cellFault(
    const SourceFile &file, qsizetype line, const QString &column, const QString &value, const QString &fault);

/// The file as messages name it when it does not go with the other. An example is sound by itself: then the owner's
/// file comes first.
SourceFile blamed(SourceFile file, const SourceFile &other);

/// Adds faults of one kind: the first of many tell enough.
void addFaults(QStringList &all, const QStringList &ofOneKind);

/// Which examples an owner must copy before he can correct what these faults name.
QStringList missingCopies(const Sources &sources, const QStringList &faults);

/// Throws them all, unless there are none.
void refuse(const QStringList &faults);
