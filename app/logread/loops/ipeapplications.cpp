/*
 * Compares the detected IPE applications with the places left for them and turns both into a
 * question for the user. countPlaces supplies the kind of number that askIpeApplications expects
 * as its places, and the wording comes from the caller's ApplicationQuestion.
 */
#include "app/logread/loops/ipeapplications.h"

#include "app/common/questions.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

QString applications(const ApplicationQuestion &question, const SiteCards &cards)
{
    if (cards.glbMaxAppCount > 0 && cards.glbLinkCcrAppCount > 0)
        return question.both.arg(cards.glbMaxAppCount).arg(cards.glbLinkCcrAppCount);
    return cards.glbMaxAppCount > 0 ? u"%1 MAX application(s) exist(s) "_s.arg(cards.glbMaxAppCount)
                                    : u"%1 LINK/CCR application(s) exist(s) "_s.arg(cards.glbLinkCcrAppCount);
}

}

int countPlaces(int width, const QList<bool> &slotsOpen)
{
    int places = 0;
    int run = 0;
    for (const bool isOpen : slotsOpen) {
        run = isOpen ? run + 1 : 0;
        // The run starts anew after each place, so no slot is used twice: with width 2, three open
        // slots in a row give one place and four give two.
        if (run == width) {
            ++places;
            run = 0;
        }
    }
    return places;
}

int askIpeApplications(
    const ApplicationQuestion &question, int places, const SiteCards &cards, QStringList &questionLog)
{
    if (cards.glbIpeAppsDetected == 0 || places == 0)
        return 0;
    // With 2 places for 3 applications, the text names the 2 places and askNumber is given 2 as
    // well.
    const QString place = places < cards.glbIpeAppsDetected ? question.fewPlaces.arg(places) : question.place;
    const QString answer = askNumber(
        {
            .prompt = u"It has been identified that "_s + applications(question, cards) + place + question.request,
            .title = question.title,
            .help = 15,
        },
        std::min(places, cards.glbIpeAppsDetected));
    questionLog << u"Number of IPE Applications (MAX and/or LINKCCR) installed ?"_s
                << u"=> %1 of %2"_s.arg(answer).arg(cards.glbIpeAppsDetected);
    return toInt16(toNumber(answer));
}
