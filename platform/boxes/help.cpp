/*
 * Shows installed HTML pages in a single window, which is made at the first request and used again
 * until closeHelp() deletes it. Numbers from showHelp() and names from openHelpByF1() both end up
 * as topics in showTopic(). Each opening also ties the window to the modal window in front, so
 * that help can be used while a box waits for its answer.
 */
#include "platform/boxes/help.h"

#include "platform/boxes/boxes.h"
#include "platform/files/files.h"

#include <QApplication>
#include <QFile>
#include <QHBoxLayout>
#include <QPointer>
#include <QPushButton>
#include <QShortcut>
#include <QTextBrowser>
#include <QUrl>
#include <QVBoxLayout>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {

constexpr auto Style = "body { font-size: 10.5pt; line-height: 135%; }"
                       "h1 { font-size: 16pt; font-weight: 600; margin-bottom: 10px; }"
                       "h2 { font-size: 12pt; font-weight: 600; margin-top: 16px; margin-bottom: 4px; }"
                       "p, li { margin-bottom: 7px; }"
                       "a { text-decoration: none; }"_L1;

/// One page for each topic; the contents lead to all of them.
class HelpWindow : public QWidget {
public:
    HelpWindow();

    void open(const QString &topic);

private:
    void showWithWindowInFront();

    QTextBrowser *m_page;
};

// Topic "12" becomes help/12.html. When there is no such file, the contents page takes its place.
QUrl pageOf(const QString &topic)
{
    const QString page = installedFile(u"help/%1.html"_s.arg(topic));
    return QUrl::fromLocalFile(QFile::exists(page) ? page : installedFile(u"help/contents.html"_s));
}

HelpWindow::HelpWindow()
    : m_page(new QTextBrowser)
{
    setWindowTitle(u"Zarvello Help"_s);
    // Otherwise an open help window would keep the program running after its last other window has
    // closed.
    setAttribute(Qt::WA_QuitOnClose, false);
    resize(640, 520);

    auto *contents = new QPushButton(u"&Contents"_s);
    auto *back = new QPushButton(u"&Back"_s);
    back->setEnabled(false);
    connect(contents, &QPushButton::clicked, this, [this] { m_page->setSource(pageOf(u"contents"_s)); });
    connect(back, &QPushButton::clicked, m_page, &QTextBrowser::backward);
    connect(m_page, &QTextBrowser::backwardAvailable, back, &QPushButton::setEnabled);
    // Closing only hides the window: the object stays, and the next topic opens in it.
    connect(new QShortcut(QKeySequence::Cancel, this), &QShortcut::activated, this, &QWidget::close);

    auto *buttons = new QHBoxLayout;
    buttons->addWidget(contents);
    buttons->addWidget(back);
    buttons->addStretch();
    auto *layout = new QVBoxLayout(this);
    layout->addLayout(buttons);
    layout->addWidget(m_page);
    // A default style sheet works only on pages loaded after it is set, so it comes before the
    // first setSource().
    m_page->document()->setDefaultStyleSheet(Style);
    m_page->document()->setDocumentMargin(18);
}

void HelpWindow::open(const QString &topic)
{
    m_page->setSource(pageOf(topic));
    // The follow-up in showWithWindowInFront() may have left this on. Here the user has asked for
    // help, so the window takes the focus.
    setAttribute(Qt::WA_ShowWithoutActivating, false);
    showWithWindowInFront();
    raise();
    activateWindow();
    m_page->setFocus();
}

/// A modal window stops all others but those that belong to it. So help belongs to the modal window in front, and to
/// the one below when that closes.
void HelpWindow::showWithWindowInFront()
{
    hide();
    winId(); // makes the native window
    QWindow *modal = QGuiApplication::modalWindow();
    // windowHandle() is null until the native window exists. Without a modal window the parent
    // becomes null, and help stands alone.
    windowHandle()->setTransientParent(modal);
    show();
    if (!modal)
        return;
    // Queued, so that the modal window has finished its change before the next one in front is
    // looked up. Single shot, because showWithWindowInFront() connects anew. Help that comes up
    // this way leaves the focus where it is.
    const auto stayUsable = [this] {
        setAttribute(Qt::WA_ShowWithoutActivating);
        if (isVisible())
            showWithWindowInFront();
    };
    connect(modal, &QWindow::visibleChanged, this, stayUsable,
        static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
}

QPointer<HelpWindow> &helpWindow()
{
    // The pointer turns null when the window is deleted, so showTopic() then makes a new one.
    static QPointer<HelpWindow> window;
    return window;
}

void showTopic(const QString &topic)
{
    if (!helpWindow())
        helpWindow() = new HelpWindow;
    helpWindow()->open(topic);
}

}

void showHelp(int context)
{
    showTopic(QString::number(context)); // 0 has no page
}

void openHelpByF1(QWidget *window, const QString &page)
{
    QObject::connect(
        new QShortcut(QKeySequence(Qt::Key_F1), window), &QShortcut::activated, window, [page] { showTopic(page); });
}

void closeHelp()
{
    // Does nothing when there is no window.
    delete helpWindow();
}

bool isHelp(const QWidget *window)
{
    // The first test keeps a null argument from matching the null pointer of a help window that
    // does not exist.
    return window && window == helpWindow();
}
