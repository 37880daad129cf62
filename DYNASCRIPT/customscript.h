#pragma once

#include <QList>
#include <QString>

inline constexpr QLatin1StringView LineSeparator("-----");

// What a command may hold, in any letter case.
inline constexpr QLatin1StringView CarriageReturnToken("<CR>");
inline constexpr QLatin1StringView CustomField1Token("<CUSTOM1>");
inline constexpr QLatin1StringView CustomField2Token("<CUSTOM2>");

/// A line as the user wrote it, tokens included.
struct CustomLine {
    QString command;
    QString prompt;

    /// From and to its cell in the script table.
    static CustomLine fromCell(const QString &cell);
    QString cell() const;

    /// False: the command runs into the separator, and its cell would be read as another line.
    bool isSound() const;
    bool operator==(const CustomLine &) const = default;
};

struct CustomScript {
    QString name;
    QList<CustomLine> lines;
    bool operator==(const CustomScript &) const = default;
};

/// A line as the terminal runs it.
struct ReadyLine {
    QString command;
    bool endsWithCr = false;
    QString prompt;
};

ReadyLine replaceTokens(CustomLine line, const QString &customField1, const QString &customField2);

QList<CustomScript> savedScripts();
/// All or none; throws PermissionDenied.
void saveScripts(const QList<CustomScript> &scripts);
