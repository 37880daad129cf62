/*
 * Checks how windows get back their place: SaveWindowPosition writes a section of the settings,
 * RestoreWindowPosition applies it and returns the geometry from before, and ApplyWindowPosition
 * puts that back. Stored values are in twips, 15 to a pixel here. Answers plays the user for the
 * question asked before saving. Each test starts without stored positions, because init() removes
 * the settings file.
 */
#include "app/common/windowposition.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/support/answers.h"

#include <optional>
#include <QScreen>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>

using namespace Qt::StringLiterals;

class TestWindowPosition : public QObject {
    Q_OBJECT

private:
    QTemporaryDir m_folder;
    // Optional, so that each test gets a new object and cleanup() can destroy it before the next
    // one starts.
    std::optional<Answers> m_answers;

private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void firstTime();
    void savedAndRestored();
    void offScreen_data();
    void offScreen();
    void largerThanTheScreen();
    void storedOnALargerScreen();
};

void TestWindowPosition::init()
{
    // The folder has to be set first, as workFile() builds the path of the file to remove from it.
    setFolders({}, m_folder.path());
    QFile::remove(workFile(u"Zarvello.ini"_s));
    m_answers.emplace();
}

void TestWindowPosition::firstTime()
{
    QWidget window;
    window.resize(400, 300);
    const QSize screen = window.screen()->size();
    const clsWindowPosition byDesign = RestoreWindowPosition(window, u"Terminal"_s);
    // With nothing stored, the window keeps its size and goes to the middle of the screen.
    QCOMPARE(window.geometry(), QRect((screen.width() - 400) / 2, (screen.height() - 300) / 2, 400, 300));
    // 400 pixels times 15.
    QCOMPARE(byDesign.lgWidth, 6000);

    // Nothing is stored yet, so it asks although the window has not moved.
    m_answers->expect(u"of the Terminal windows.\rDo you want to save the current Terminal Display"_s, Answer::No);
    SaveWindowPosition(window, u"Terminal"_s, true);
    // No has stored nothing, so the same question comes again. After Yes, the third call finds the
    // window unchanged and stays silent; no answer is prepared for it.
    m_answers->expect(u"of the Terminal windows."_s, Answer::Yes);
    SaveWindowPosition(window, u"Terminal"_s, true);
    SaveWindowPosition(window, u"Terminal"_s, true);
}

void TestWindowPosition::savedAndRestored()
{
    QWidget window;
    window.setGeometry(30, 40, 200, 100);
    for (const auto &section : {u"Terminal"_s, u"CancelSend"_s})
        SaveWindowPosition(window, section, false);
    // 100 pixels times 15 are 1500. The key must be spelt exactly like this, or stored heights are
    // not found.
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Terminal"_s, u"Heigth"_s), u"1500"_s);

    window.setGeometry(0, 0, 400, 300);
    const clsWindowPosition byDesign = RestoreWindowPosition(window, u"Terminal"_s);
    QCOMPARE(window.geometry(), QRect(30, 40, 200, 100));
    ApplyWindowPosition(window, byDesign);
    QCOMPARE(window.size(), QSize(400, 300));
    // For this section just the place comes back: 200 by 100 was saved too, but the size stays 400
    // by 300.
    RestoreWindowPosition(window, u"CancelSend"_s);
    QCOMPARE(window.geometry(), QRect(30, 40, 400, 300));

    // Maximised, only the state is kept.
    window.setWindowState(Qt::WindowMaximized);
    SaveWindowPosition(window, u"Terminal"_s, false);
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Terminal"_s, u"Format"_s), u"2"_s);
    // Still 30 pixels times 15 from the first save: the maximised window must not overwrite the
    // place it returns to.
    QCOMPARE(Settings(u"Zarvello"_s).text(u"Terminal"_s, u"Left"_s), u"450"_s);
    QWidget next;
    RestoreWindowPosition(next, u"Terminal"_s);
    QVERIFY(next.isMaximized());
}

void TestWindowPosition::offScreen_data()
{
    QTest::addColumn<int>("left");
    QTest::addColumn<int>("top");
    QTest::newRow("right") << 9000 << 10;
    // 400 pixels wide, this window lies wholly outside. The one in the next row still shows its
    // lower 100 pixels, but has to be moved as well.
    QTest::newRow("left") << -500 << 10;
    QTest::newRow("above") << 10 << -200;
}

void TestWindowPosition::offScreen()
{
    QFETCH(int, left);
    QFETCH(int, top);
    QWidget window;
    window.setGeometry(left, top, 400, 300);
    SaveWindowPosition(window, u"Terminal"_s, false);
    RestoreWindowPosition(window, u"Terminal"_s);
    QVERIFY(window.screen()->geometry().contains(window.geometry()));
}

void TestWindowPosition::largerThanTheScreen()
{
    QWidget window;
    const QRect room = window.screen()->availableGeometry();
    window.resize(2 * room.size());
    const clsWindowPosition byDesign = RestoreWindowPosition(window, u"Terminal"_s);
    QVERIFY(room.contains(window.geometry()));
    // Small and partly off the screen, so that both place and size must change when the design is
    // applied.
    window.setGeometry(-50, -50, 100, 100);
    ApplyWindowPosition(window, byDesign);
    QVERIFY(room.contains(window.geometry()));
    // A window left at its 100 pixels would be too narrow here, so this shows that the size came
    // from byDesign, cut to the room.
    QVERIFY(window.width() > room.width() / 2);
}

/// What has no room now is no change of the user's.
void TestWindowPosition::storedOnALargerScreen()
{
    QWidget window;
    const QSize screen = window.screen()->size();
    window.setGeometry(0, 0, screen.width() + 320, 300);
    SaveWindowPosition(window, u"Terminal"_s, false);
    RestoreWindowPosition(window, u"Terminal"_s);
    QVERIFY(window.width() <= screen.width());
    // The window is now narrower than what is stored, yet no question may come, and none is
    // prepared. The move below is the user's own and does ask.
    SaveWindowPosition(window, u"Terminal"_s, true);

    window.move(10, 10);
    m_answers->expect(u"of the Terminal windows."_s, Answer::No);
    SaveWindowPosition(window, u"Terminal"_s, true);
}

QTEST_MAIN(TestWindowPosition)
#include "testwindowposition.moc"
