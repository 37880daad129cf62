#include "BFLAYOUT/rules/cardedits.h"

#include "app/common/state/slottexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

const QString AllowedCodes = u"SELECT Eng_Code FROM CROSSREF_MNE_ENGCODE WHERE ZV_MNE = ?"_s;

/// Each code is followed by ";".
QStringList codesIn(const QList<Row> &found)
{
    if (found.isEmpty() || found.first().isNull(u"Eng_Code"_s))
        return {};
    const QString list = found.first().text(u"Eng_Code"_s);
    if (!list.endsWith(u';')) {
        dialogs().ask({.text = u"ERROR Reading list of possible Cards in the database"_s,
            .icon = Icon::Exclamation,
            .title = QCoreApplication::applicationName()});
        return {};
    }

    QStringList codes = list.chopped(1).split(u';');
    if (codes.last().isEmpty())
        codes.removeLast();
    for (QString &code : codes)
        code = trimBlanks(code);
    return codes;
}

QStringList choices(const SurveySlot &slot, const QList<Row> &allowed)
{
    QStringList cards = QStringList(slot.CardIDInit) + codesIn(allowed);
    if (!cards.contains(slot.CardID))
        cards.prepend(slot.CardID);
    return cards;
}

/// As the program writes what stands for no card, in whatever letters it was typed.
QString storedCard(const QString &typed)
{
    const QString card = trimBlanks(typed);
    for (const auto text : {SlotText::Unequipped, SlotText::WiredForAnalogue, SlotText::WiredForDigital})
        if (card.compare(text, Qt::CaseInsensitive) == 0)
            return text;
    return card;
}

}

QStringList LoadCardChoicesZ1(OpenSurvey &survey, const ModuleZ1 &module, const SurveySlot &slot)
{
    const bool ipeShelf = module.Type1 != eModuleKind::Network && module.Type1 != eModuleKind::Core;
    return choices(slot, survey.query(AllowedCodes + u" AND IPE_shelf = ?"_s, {slot.CardIDInit, ipeShelf}));
}

QStringList LoadCardChoicesQN(OpenSurvey &survey, const SurveySlot &slot)
{
    return choices(slot, survey.query(AllowedCodes, {slot.CardIDInit}));
}

void SaveSlotChange(OpenSurvey &survey, int slotId, const QString &card)
{
    if (survey.query(u"SELECT 1 FROM %1 WHERE SlotID = ?"_s.arg(survey.slotTable()), {slotId}).isEmpty())
        throw Error::own(0);
    survey.updateSlot(slotId, {{"CardID", storedCard(card)}});
}
