#pragma once

#include "platform/export.h"

#include <exception>
#include <QByteArray>
#include <QString>

/// The program's own error numbers count from here (hexadecimal 80040000).
inline constexpr qint32 ErrorBase = -2147221504;

/// The one exception: failures of the program itself and of the platform under it.
class PLATFORM_EXPORT Error : public std::exception {
public:
    enum Platform {
        InvalidArgument = 5,
        Overflow = 6,
        NoSuchItem = 9,
        DivisionByZero = 11,
        TypeMismatch = 13,
        FileNotFound = 53,
        FileAlreadyOpen = 55,
        DiskFull = 61,
        ReadPastEnd = 62,
        PermissionDenied = 70,
        ObjectNotSet = 91,
        NotRichText = 321,
        ObjectRequired = 424,
        CannotCreateObject = 429,
        NoSuchMember = 438,
        WrongArgumentCount = 450,
        PrinterError = 482,
        SyntaxError = 1002,
        DatabaseNotUsable = 3051
    };

    /// Whose fault it is: that of what the work was given, or of something that it relies on.
    enum class Cause { Input, File, Table };

    /// Without a description a platform number gets the platform's own text.
    explicit Error(qint32 errorNumber, const QString &text = {}, int helpTopic = 0);

    /// Error n of the program: ErrorBase + n. Its description may be empty.
    static Error own(int n, const QString &text = {}, int helpTopic = 0);

    /// What went wrong with a file, which the description names: "PATH: reason".
    static Error ofFile(qint32 number, const QString &path, const QString &reason = {});

    /// What is wrong with a table of a database: "TABLE fault".
    static Error ofTable(const QString &table, const QString &fault);

    /// The same failure under error n of the program.
    Error under(int n) const;

    qint32 number;
    QString description;
    int helpContext;
    Cause cause = Cause::Input;

    /// The number as the program shows it: number - ErrorBase, in 32-bit arithmetic.
    qint32 ownNumber() const;

    const char *what() const noexcept override;

private:
    QByteArray m_what;
};

/// Runs some work and raises each of its failures again under this number.
template <class Work> auto underNumber(int errorNumber, Work work)
{
    try {
        return work();
    } catch (const Error &failure) {
        throw failure.under(errorNumber);
    }
}

/// The item at an index, or NoSuchItem where the list has none.
template <class List> auto &checkedItem(List &list, qsizetype index)
{
    if (index < 0 || index >= static_cast<qsizetype>(list.size()))
        throw Error(Error::NoSuchItem);
    return list[index];
}
