/*
 * Builds the exception that carries a number, a description, a help topic and a cause. Numbers of
 * the platform are used as they are, those of the program are offset by ErrorBase. The static
 * functions compose number or text and go through the constructor; ofFile and ofTable then set the
 * cause as well.
 */
#include "platform/error/error.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

QString platformText(qint32 number)
{
    switch (number) {
    case Error::InvalidArgument:
        return u"Invalid procedure call or argument"_s;
    case Error::Overflow:
        return u"Overflow"_s;
    case Error::NoSuchItem:
        return u"Subscript out of range"_s;
    case Error::DivisionByZero:
        return u"Division by zero"_s;
    case Error::TypeMismatch:
        return u"Type mismatch"_s;
    case Error::FileNotFound:
        return u"File not found"_s;
    case Error::FileAlreadyOpen:
        return u"File already open"_s;
    case Error::DiskFull:
        return u"Disk full"_s;
    case Error::ReadPastEnd:
        return u"Input past end of file"_s;
    case Error::PermissionDenied:
        return u"Permission denied"_s;
    case Error::ObjectNotSet:
        return u"Object variable not set"_s;
    case Error::NotRichText:
        return u"Invalid file format"_s;
    case Error::ObjectRequired:
        return u"Object required"_s;
    case Error::CannotCreateObject:
        return u"Component can't create object"_s;
    case Error::NoSuchMember:
        return u"Object doesn't support this property or method"_s;
    case Error::WrongArgumentCount:
        return u"Wrong number of arguments"_s;
    case Error::PrinterError:
        return u"Printer error"_s;
    case Error::SyntaxError:
        return u"Syntax error"_s;
    case Error::DatabaseNotUsable:
        return u"The database cannot be opened"_s;
    // An unknown number, such as one of the program's own, has no text here, so its description
    // stays empty.
    default:
        return {};
    }
}

}

// The members are set in the order of their declaration, so description is complete when m_what
// takes its bytes.
Error::Error(qint32 errorNumber, const QString &text, int helpTopic)
    : number(errorNumber)
    , description(text.isEmpty() ? platformText(errorNumber) : text)
    , helpContext(helpTopic)
    , m_what(description.toUtf8())
{
}

Error Error::own(int n, const QString &text, int helpTopic)
{
    return Error(ErrorBase + n, text, helpTopic);
}

Error Error::ofFile(qint32 number, const QString &path, const QString &reason)
{
    // ofFile(FileNotFound, "/a/b") without a reason gives "/a/b: File not found". Both parts are
    // filled in by one arg() call, so a "%2" within the path is left alone.
    const QString text = reason.isEmpty() ? platformText(number) : reason;
    Error failure(number, u"%1: %2"_s.arg(QDir::toNativeSeparators(path), text));
    failure.cause = Cause::File;
    return failure;
}

Error Error::ofTable(const QString &table, const QString &fault)
{
    // Number 0 of the program, that is ErrorBase itself; under() can give it another.
    Error failure = own(0, table + u' ' + fault);
    failure.cause = Cause::Table;
    return failure;
}

Error Error::under(int n) const
{
    // The copy keeps description, help topic and cause.
    Error failure = *this;
    failure.number = ErrorBase + n;
    return failure;
}

qint32 Error::ownNumber() const
{
    // Unsigned, because the signed difference would overflow for numbers above 262143. ErrorBase +
    // 7 gives 7.
    return static_cast<qint32>(static_cast<quint32>(number) - static_cast<quint32>(ErrorBase));
}

const char *Error::what() const noexcept
{
    // Points into this object, so it is good only as long as the error lives.
    return m_what.constData();
}
