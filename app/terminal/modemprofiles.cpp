#include "app/terminal/modemprofiles.h"

#include "platform/error/error.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int NoneSaved = 9999;

const QString modemSection = u"Properties\\Modem"_s;
const QString profileSections[ModemProfile::Count] = {
    modemSection + u"\\User"_s, modemSection + u"\\V90"_s, modemSection + u"\\V92"_s};

struct StoredText {
    QString key;
    QString tModemProfile::*member;
};

const StoredText storedTexts[] = {
    {u"Dial_pre"_s, &tModemProfile::sDialPrefix},
    {u"Dial_suf"_s, &tModemProfile::sDialSuffix},
    {u"Hangup_pre"_s, &tModemProfile::sHangupPrefix},
    {u"Hangup_suf"_s, &tModemProfile::sHangupSuffix},
    {u"Init"_s, &tModemProfile::sInit},
};

int wholeNumber(const QString &text, int otherwise)
{
    try {
        return toInt32(toNumber(text));
    } catch (const Error &) {
        return otherwise;
    }
}

int savedKind(const Settings &store)
{
    return wholeNumber(store.text(modemSection, u"Profile"_s), NoneSaved);
}

tModemProfile defaultsOf(ModemProfile::Kind kind)
{
    // Result codes in words, echo, no answering. V.90 also turns off what V.92 added.
    return {.sDialPrefix = u"ATDT"_s,
        .sHangupPrefix = u"+++"_s,
        .sHangupSuffix = u"ATH"_s,
        .sInit = kind == ModemProfile::V90 ? u"ATQ0E1V1S0=0+PIG=1+PMH=1+PQC=3"_s : u"ATQ0E1V1S0=0"_s,
        .lgGuardTime = 1000,
        .iProfile = kind};
}

}

tModemProfile storedModemProfile(ModemProfile::Kind kind)
{
    const Settings store(u"Zarvello"_s);
    // Older versions had one set of strings. It is the custom profile until one is saved.
    const bool hasOlderKeys = kind == ModemProfile::Custom && savedKind(store) == NoneSaved;
    const QString section = hasOlderKeys ? u"Properties"_s : profileSections[kind];

    tModemProfile modem = defaultsOf(kind);
    for (const auto &[key, member] : storedTexts)
        modem.*member = store.text(section, key, modem.*member);
    modem.lgGuardTime = wholeNumber(store.text(section, u"Guard_time"_s), modem.lgGuardTime);
    return modem;
}

void loadProfileInForce(tModemProfile &modem)
{
    const int kind = savedKind(Settings(u"Zarvello"_s));
    if (kind == NoneSaved)
        modem = storedModemProfile(ModemProfile::Custom);
    else if (kind >= 0 && kind < ModemProfile::Count)
        modem = storedModemProfile(static_cast<ModemProfile::Kind>(kind));
    else
        modem.iProfile = kind;
}

void saveModemProfile(const tModemProfile &modem)
{
    const QString &section = profileSections[modem.iProfile];
    QList<Setting> settings = {
        {section, u"Guard_time"_s, numberText(modem.lgGuardTime)},
        {modemSection, u"Profile"_s, numberText(modem.iProfile)},
    };
    for (const auto &[key, member] : storedTexts)
        settings.append({section, key, modem.*member});
    Settings(u"Zarvello"_s).setTexts(settings);
}
