/*
 * Checks a message window that does not hold up its caller: Show returns at once, and the host
 * watches bAcknowledged to learn that OK was pressed. A test sets the properties, calls Show and
 * examines the window from UserInterfacehWnd, which is null once the window has closed. Each test
 * has a component of its own.
 */
#include "MSGBOXOK/clsmsgboxok.h"
#include "platform/windows/windows.h"
#include "PORTSETTINGS/clsport.h"
#include "tests/dialogs/controls.h"

#include <QLabel>
#include <QSignalSpy>
#include <QTimer>

using namespace Qt::StringLiterals;

class TestMsgBoxOK : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup();
    void showsMessage();
    void hostWaitsUntilItIsRead();
    void onlyOkCloses();
    void waitEndsWithTheWindow();
    void isNoPortSettingsWindow();

private:
    ComponentPtr<clsMsgBoxOK> m_message;
};

void TestMsgBoxOK::init()
{
    registerMsgBoxOKLibrary();
    m_message = createComponent<clsMsgBoxOK>(u"zvMsgBoxOK80.clsMsgBoxOK"_s);
}

void TestMsgBoxOK::cleanup()
{
    m_message.reset();
    deletePending();
}

void TestMsgBoxOK::showsMessage()
{
    // A lone CR and a CR LF pair each become one line break, and the tags appear as plain text.
    m_message->sText = u"First\rsecond\r\n<b>third</b>"_s;
    // The lowest byte is the red part, so 255 gives pure red.
    m_message->iFontColor = 255;
    m_message->eIcon = msgboxokIconExclamation;
    m_message->Show();

    const auto *text = control<QLabel>(m_message->UserInterfacehWnd(), u"lbText"_s);
    QCOMPARE(text->text(), u"First\nsecond\n<b>third</b>"_s);
    QCOMPARE(text->textFormat(), Qt::PlainText);
    QCOMPARE(text->palette().color(QPalette::WindowText), QColor(Qt::red));
    QVERIFY(text->height() >= 3 * text->fontMetrics().height());
    const auto *icon = control<QLabel>(m_message->UserInterfacehWnd(), u"icon"_s);
    QVERIFY(!icon->pixmap().isNull());

    // The second Show updates the open window: the label found before is examined again and has
    // lost its picture.
    m_message->eIcon = 0;
    m_message->Show();
    QVERIFY(icon->pixmap().isNull());
}

void TestMsgBoxOK::hostWaitsUntilItIsRead()
{
    QWidget host;
    host.show();
    m_message->Show();
    QVERIFY(m_message->UserInterfacehWnd()->isModal());
    QVERIFY(!m_message->bAcknowledged);

    // The press is queued and runs only when waitFor processes events, just as a user's click
    // would arrive while the host waits.
    QTimer::singleShot(0, this, [this] { press(m_message->UserInterfacehWnd(), u"cmdOK"_s); });
    QVERIFY(waitFor([this] { return m_message->bAcknowledged; }, 5000));
    QVERIFY(!m_message->UserInterfacehWnd());
}

void TestMsgBoxOK::onlyOkCloses()
{
    const QSignalSpy exits(m_message.get(), &clsMsgBoxOK::ExitingForm);
    m_message->Show();
    // Neither the window's close nor Escape counts as reading the message. Return does, and it is
    // the one exit reported.
    closeByUser(m_message->UserInterfacehWnd());
    QTest::keyClick(m_message->UserInterfacehWnd(), Qt::Key_Escape);
    QVERIFY(m_message->UserInterfacehWnd()->isVisible());
    QTest::keyClick(m_message->UserInterfacehWnd(), Qt::Key_Return);
    QVERIFY(m_message->bAcknowledged);
    QCOMPARE(exits.size(), 1);
}

void TestMsgBoxOK::waitEndsWithTheWindow()
{
    m_message->Show();
    // When the program closes the window, bAcknowledged stays false. A host that waits for the
    // flag alone would wait on, so it has to watch the window as well.
    m_message->closeWindow();
    QVERIFY(!m_message->UserInterfacehWnd());
    QVERIFY(!m_message->bAcknowledged);
}

/// Both libraries have a window class of the same name.
void TestMsgBoxOK::isNoPortSettingsWindow()
{
    clsPort port;
    port.Show();
    m_message->Show();

    // Looks below the central widget, where the controls of the form are placed. Each window must
    // have its own control and lack the other's, which would fail if one form were built in place
    // of the other.
    const auto has = [](const QWidget *window, const QString &name) {
        return qobject_cast<const QMainWindow *>(window)->centralWidget()->findChild<QWidget *>(name) != nullptr;
    };
    QVERIFY(has(port.UserInterfacehWnd(), u"cmdReset"_s));
    QVERIFY(!has(port.UserInterfacehWnd(), u"lbText"_s));
    QVERIFY(has(m_message->UserInterfacehWnd(), u"lbText"_s));
    QVERIFY(!has(m_message->UserInterfacehWnd(), u"cmdReset"_s));
}

QTEST_MAIN(TestMsgBoxOK)
#include "testmsgboxok.moc"
