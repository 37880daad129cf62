#include "scripting/shareddata.h"

#include "app/common/state/codes.h"
#include "app/common/state/regions.h"
#include "app/common/state/sitelicences.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool contains(QByteArrayView line, QByteArrayView capitals)
{
    return indexOfCapitals(line, capitals) >= 0;
}

/// The first quantity of "ACD AGENTS    120     LEFT 20", read behind the name, which may hold digits itself.
int firstQuantity(const QString &behindName)
{
    const QString row = trimBlanks(behindName);
    const auto digit = std::find_if(row.begin(), row.end(), isDigit);
    const auto blank = std::find(digit, row.end(), u' ');
    if (blank == row.end())
        throw Error(Error::TypeMismatch); // a row that is cut off behind its number
    return toInt16(toNumber(QString(digit, blank - digit)));
}

/// The licence print begins behind a line with "REQ" and "SLT", holds a row for each licence and ends at the next
/// "REQ".
int readEnabledQuantity(const QByteArray &licence, const QString &logFile)
{
    LineReader log(logFile);
    QByteArrayView line;
    do {
        log.skipTo("SLT"); // to the end of the file without one, where reading fails
        line = log.readBytes();
    } while (!contains(line, "REQ"));

    do {
        line = log.readBytes();
        if (const qsizetype name = indexOfCapitals(line, licence); name >= 0)
            return firstQuantity(fromAnsi(line.sliced(name + licence.size())));
    } while (!contains(line, "REQ") && !log.atEnd());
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
    return RoundUpToMultiple(sValue1, sValue2);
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
    if (!offered || !b_GotoFbp || leadingNumber(licenceText(colSystemISMs, Licence::AcdAgents, u"sReported"_s)) <= 0)
        return false;

    const QString left = licenceText(colSystemISMs, Licence::AcdAgents, u"sLeft"_s);
    const bool limitUnknown = left == u"N/A" || Sys_Release < 17 || largeCanada;
    lgMaxACDAgentToAlloc = limitUnknown ? 100 : toInt32(leadingNumber(left));
    return true;
}

bool clsSharedData::getMaxASTWiredFor(qint32 &lgMaxASTToAlloc) const
{
    const bool offered =
        Sys_Size == Large ? sRegion == u"CALA" : Sys_Size == Small && Sys_Release >= 17 && isAmericanRegion(sRegion);
    if (!offered || !b_GotoFbp || leadingNumber(licenceText(colSystemISMs, Licence::Ast, u"sReported"_s)) <= 0)
        return false;

    lgMaxASTToAlloc = toInt32(leadingNumber(licenceText(colSystemISMs, Licence::Ast, u"sLeft"_s)));
    return true;
}
