#include "app/common/windowposition.h"

#include "platform/boxes/boxes.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "platform/windows/windows.h"

#include <algorithm>
#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {

const QString application = u"Zarvello"_s;
constexpr char openedAt[] = "openedAt"; // a window keeps under this name where its stored place has brought it

constexpr int twips(int pixelCount)
{
    return pixelCount * 15;
}

int stateOf(const QWidget &window)
{
    return window.isMaximized() ? 2 : window.isMinimized() ? 1 : 0;
}

void setState(QWidget &window, int state)
{
    constexpr Qt::WindowState states[] = {Qt::WindowNoState, Qt::WindowMinimized, Qt::WindowMaximized};
    window.setWindowState(states[std::clamp(state, 0, 2)]);
}

/// The window's numbers under the names of the settings store.
struct StoredLength {
    QString key;
    int clsWindowPosition::*member;
};

const StoredLength storedLengths[] = {
    {u"Left"_s, &clsWindowPosition::lgLeft},
    {u"Top"_s, &clsWindowPosition::lgTop},
    {u"Width"_s, &clsWindowPosition::lgWidth},
    {u"Heigth"_s, &clsWindowPosition::lgHeight},
};

clsWindowPosition positionOf(const QWidget &window)
{
    return {.iWndState = stateOf(window),
        .lgWidth = twips(window.width()),
        .lgHeight = twips(window.height()),
        .lgTop = twips(window.y()),
        .lgLeft = twips(window.x())};
}

bool isSamePosition(const clsWindowPosition &a, const clsWindowPosition &b)
{
    return a.iWndState == b.iWndState
        && (a.iWndState != 0 || std::ranges::all_of(storedLengths, [&](const StoredLength &length) {
               return a.*length.member == b.*length.member;
           }));
}

clsWindowPosition storedPosition(const Settings &store, const QString &section, const clsWindowPosition &missing)
{
    clsWindowPosition stored{.iWndState = toInt32(store.number(section, u"Format"_s, 0))};
    for (const auto &[key, member] : storedLengths)
        stored.*member = toInt32(store.number(section, key, missing.*member));
    return stored;
}

}

clsWindowPosition RestoreWindowPosition(QWidget &window, const QString &section)
{
    const QSize screen = window.screen()->size();
    clsWindowPosition byDesign = positionOf(window);
    byDesign.lgLeft = twips(screen.width() - window.width()) / 2;
    byDesign.lgTop = twips(screen.height() - window.height()) / 2;

    const Settings store(application);
    clsWindowPosition position = storedPosition(store, section, byDesign);
    if (section == u"CancelSend") { // it keeps the size it has by design
        position.lgWidth = byDesign.lgWidth;
        position.lgHeight = byDesign.lgHeight;
    }
    if (position.lgLeft > twips(screen.width()))
        position.lgLeft = byDesign.lgLeft;
    if (position.lgTop > twips(screen.height()))
        position.lgTop = byDesign.lgTop;
    ApplyWindowPosition(window, position);
    if (store.text(section, u"Initialized"_s) == u"True")
        window.setProperty(openedAt, QVariant::fromValue(positionOf(window)));
    return byDesign;
}

void SaveWindowPosition(const QWidget &window, const QString &section, bool askFirst)
{
    Settings store(application);
    const clsWindowPosition now = positionOf(window);
    // A smaller screen has no room for every stored place, and the user has changed nothing then.
    if (isSamePosition(now, storedPosition(store, section, {}))
        || isSamePosition(now, window.property(openedAt).value<clsWindowPosition>()))
        return;

    const QString question = u"You changed the position or the size of the %1 windows.\r"
                             "Do you want to save the current %1 Display as default"_s.arg(section);
    if (askFirst && dialogs().ask({.text = question, .icon = Icon::Question, .buttons = Buttons::YesNo}) != Answer::Yes)
        return;

    QList<Setting> settings = {
        {section, u"Format"_s, numberText(now.iWndState)}, {section, u"Initialized"_s, u"True"_s}};
    if (now.iWndState == 0)
        for (const auto &[key, member] : storedLengths)
            settings.append({section, key, numberText(now.*member)});
    store.setTexts(settings);
}

void ApplyWindowPosition(QWidget &window, const clsWindowPosition &position)
{
    setState(window, position.iWndState);
    if (position.iWndState != 0)
        return;
    placeOnScreen(
        window, {pixels(position.lgLeft), pixels(position.lgTop), pixels(position.lgWidth), pixels(position.lgHeight)});
}
