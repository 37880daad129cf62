#include "scripting/shareddata.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "platform/text/text.h"

#include <algorithm>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

enum SystemSize { Small = 1, Large = 2 };

// Places in the list of licences.
constexpr qsizetype AcdAgents = 0;
constexpr qsizetype Ast = 15;

/// Where a word in capitals ends in a line of any letter case; no value: the line lacks it.
std::optional<qsizetype> endOf(QByteArrayView word, QByteArrayView line)
{
    const auto sameLetter = [](char a, char b) { return (a >= 'a' && a <= 'z' ? a - 'a' + 'A' : a) == b; };
    const auto found = std::search(line.begin(), line.end(), word.begin(), word.end(), sameLetter);
    if (found == line.end())
        return {};
    return found - line.begin() + word.size();
}

/// The first quantity of "ACD AGENTS    120     LEFT 20", read behind the name, which may hold digits itself.
int firstQuantity(QByteArrayView behindName)
{
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto digit = std::find_if(behindName.begin(), behindName.end(), isDigit);
    const auto blank = std::find(digit, behindName.end(), ' ');
    if (blank == behindName.end())
        throw Error(Error::TypeMismatch); // a row that is cut off behind its number
    return toInt16(toNumber(fromAnsi(QByteArrayView(digit, blank))));
}

/// The licence print begins behind a line with "REQ" and "SLT", holds a row for each licence and ends at the next
/// "REQ".
int readEnabledQuantity(const QByteArray &licence, const QString &logFile)
{
    LineReader log(logFile);
    QByteArrayView line = log.readBytes();
    while (!endOf("REQ", line) || !endOf("SLT", line))
        line = log.readBytes();

    do {
        line = log.readBytes();
        if (const auto nameEnd = endOf(licence, line))
            return firstQuantity(line.sliced(*nameEnd));
    } while (!endOf("REQ", line) && !log.atEnd());
    return -1;
}

/// What the switch prints for a licence that was never counted; releases that lack the licence print none.
bool isDefaultQuantity(int quantity, int systemSize)
{
    return quantity == -1 || (systemSize == Large && quantity == 32767) || (systemSize == Small && quantity == 2500);
}

QString licenceText(const QObjectList &licences, qsizetype place, const QString &name)
{
    return member(checkedItem(licences, place), name).toString();
}

}

bool clsSharedData::CLASSDefaulted() const
{
    const int quantity = ism_extractSLTEnabledNC(u"CLASS TELEPHONES"_s, LOGFilename);
    return Sys_Release == 25.4 && isDefaultQuantity(quantity, Sys_Size);
}

bool clsSharedData::ISMsdefaulted() const
{
    const QString wireless = u"WIRELESS TELEPHONES"_s;
    bool defaulted = Sys_Size == Small || Sys_Size == Large;
    for (const QString &licence : {wireless, u"ACD AGENTS"_s, u"DIGITAL TELEPHONES"_s, u"ANALOGUE TELEPHONES"_s}) {
        const int quantity = ism_extractSLTEnabledNC(licence, LOGFilename);
        const bool isDefault = isDefaultQuantity(quantity, Sys_Size) || (licence == wireless && quantity == 1024);
        defaulted = defaulted && isDefault;
    }
    return defaulted;
}

bool clsSharedData::ASTDefaulted() const
{
    const int quantity = ism_extractSLTEnabledNC(u"AST"_s, LOGFilename);
    return Sys_Release == 25.3 && sSiteLocation == u"Australia/NewZealand" && quantity == 5000;
}

qint16 clsSharedData::ism_extractSLTEnabledNC(const QString &vNameOfIsm, const QString &vFilename)
{
    try {
        return static_cast<qint16>(readEnabledQuantity(toAnsi(vNameOfIsm.toUpper()), vFilename));
    } catch (const Error &) {
        throw Error::own(286, u"Unable to read SLT Matrix"_s);
    }
}

QVariant clsSharedData::Str2Int(const QVariant &vString) const
{
    return isNumeric(vString.toString()) ? vString : u"0"_s;
}

QVariant clsSharedData::overwrite(const QVariant &initValue, const QVariant &vOverWrite) const
{
    return trimBlanks(vOverWrite.toString()).isEmpty() ? initValue : vOverWrite;
}

QString clsSharedData::getMinOf(const QString &sValue1, qint32 sValue2) const
{
    return sValue2 < leadingNumber(sValue1) ? numberText(sValue2) : trimBlanks(sValue1);
}

QString clsSharedData::getMaxOf(const QString &sValue1, qint32 sValue2) const
{
    return sValue2 < leadingNumber(sValue1) ? sValue1 : numberText(sValue2);
}

QString clsSharedData::getPrefered(const QString &value1, const QString &value2) const
{
    return value1 == u"N/A" ? value2 : value1;
}

QString clsSharedData::getRoundUp(const QString &sValue1, const QString &sValue2) const
{
    const double step = leadingNumber(sValue2);
    const qint64 value = toInt32(leadingNumber(sValue1));
    const qint64 wholeStep = toInt32(step);
    if (wholeStep == 0)
        throw Error(Error::DivisionByZero);
    if (value % wholeStep == 0)
        return sValue1;
    return numberText(static_cast<double>(value / wholeStep + 1) * step);
}

QString clsSharedData::getSum(const QString &sValue1, const QString &sValue2) const
{
    return numberText(leadingNumber(sValue1) + leadingNumber(sValue2));
}

QString clsSharedData::IIFzero(const QString &sCompare, const QString &sTruePart, const QString &sFalsePart) const
{
    return leadingNumber(sCompare) == 0 ? sTruePart : sFalsePart;
}

bool clsSharedData::getMaxACDAgentWiredFor(qint32 &lgMaxACDAgentToAlloc) const
{
    const bool largeCanada = Sys_Size == Large && sSiteLocation == u"Canada";
    const bool offered = sRegion == u"CALA" ? Sys_Size == Large || Sys_Size == Small
                                            : largeCanada || (Sys_Size == Small && sRegion == u"NA");
    if (!offered || !b_GotoFbp || leadingNumber(licenceText(colSystemISMs, AcdAgents, u"sReported"_s)) <= 0)
        return false;

    const QString left = licenceText(colSystemISMs, AcdAgents, u"sLeft"_s);
    const bool limitUnknown = left == u"N/A" || Sys_Release < 17 || largeCanada;
    lgMaxACDAgentToAlloc = limitUnknown ? 100 : toInt32(leadingNumber(left));
    return true;
}

bool clsSharedData::getMaxASTWiredFor(qint32 &lgMaxASTToAlloc) const
{
    const bool offered = Sys_Size == Large
        ? sRegion == u"CALA"
        : Sys_Size == Small && Sys_Release >= 17 && (sRegion == u"NA" || sRegion == u"CALA");
    if (!offered || !b_GotoFbp || leadingNumber(licenceText(colSystemISMs, Ast, u"sReported"_s)) <= 0)
        return false;

    lgMaxASTToAlloc = toInt32(leadingNumber(licenceText(colSystemISMs, Ast, u"sLeft"_s)));
    return true;
}
