/*
 * Operates the layout window the way a user does and reads what it shows as plain text. Clicks are
 * sent to the top-level window at the place of a control, and most keys go to whatever has the
 * focus, so a step works only if a user could do it too. A window must be given to use before
 * anything else is called. A step that cannot be carried out ends the run through qFatal. The
 * sample class at the end builds a survey file, prepares a component with it and reads saved
 * values back from that file.
 */
#include "tests/layout/layoutwindow.h"

#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "platform/windows/grid.h"
#include "tests/support/survey.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScrollArea>
#include <QStatusBar>

using namespace Qt::StringLiterals;

namespace {

// In milliseconds, so one minute.
constexpr int Patience = 60'000;

// No value means that the widget has no text to show, which differs from an empty text. A ticked
// box named Spare gives "[x] Spare", and one without a caption just "[x]".
std::optional<QString> textOf(const QWidget *widget)
{
    if (const auto *label = qobject_cast<const QLabel *>(widget))
        return label->text();
    if (const auto *box = qobject_cast<const QLineEdit *>(widget))
        return box->text();
    if (const auto *list = qobject_cast<const QComboBox *>(widget))
        return list->currentText();
    if (const auto *box = qobject_cast<const QCheckBox *>(widget))
        return ((box->isChecked() ? u"[x] "_s : u"[ ] "_s) + box->text()).trimmed();
    if (const auto *grid = qobject_cast<const Grid *>(widget)) {
        QStringList rows;
        // Starts below row 0, as clickSlot does. Rows with the cells 1, A and 2, B give "1 A|2 B".
        for (int row = 1; row < grid->rowCount(); ++row)
            rows.append(grid->text(row, 0) + u' ' + grid->text(row, 1));
        return rows.join(u'|');
    }
    // Other widgets can take part by offering a property of this name.
    const QVariant matrix = widget->property("plainText");
    return matrix.isValid() ? std::optional(matrix.toString()) : std::nullopt;
}

bool isCardEditor(const QWidget *widget)
{
    return widget->objectName().contains(u"CardOption");
}

}

// Without a window the object is unusable until use is called, as SampleLayout does in show.
LayoutWindow::LayoutWindow(QWidget *window)
{
    if (window)
        use(window);
}

// Waits until the window is active, because keys sent earlier would not reach its controls.
void LayoutWindow::use(QWidget *window)
{
    m_window = window;
    window->activateWindow();
    if (!QTest::qWaitForWindowActive(window, Patience))
        qFatal("The layout window does not become active");
}

QString LayoutWindow::text(const char *name) const
{
    const QWidget *widget = find(name);
    // A hidden widget reads "-", so that it can be told from a visible one with an empty text. The
    // name has to belong to a kind of widget that textOf knows, since value() throws otherwise.
    return widget->isVisible() ? textOf(widget).value() : u"-"_s;
}

QString LayoutWindow::texts(std::initializer_list<const char *> names) const
{
    QStringList all;
    for (const char *name : names)
        all.append(text(name));
    return all.join(u", "_s);
}

// Lists visible, named widgets, including those with an empty text. Card editors are left out and
// are found through editor instead. Sorting makes the result independent of the order in which the
// widgets were created.
QStringList LayoutWindow::everything() const
{
    QStringList all;
    for (const QWidget *widget : m_window->findChildren<QWidget *>())
        if (widget->isVisible() && !widget->objectName().isEmpty() && !isCardEditor(widget) && textOf(widget))
            all.append(widget->objectName() + u": "_s + *textOf(widget));
    all.sort();
    return all;
}

QString LayoutWindow::status() const
{
    return find<QStatusBar>("stbInformation")->currentMessage();
}

// The captions of the enabled buttons in the fixed order below, or an empty text if none can be
// pressed.
QString LayoutWindow::commands() const
{
    QStringList open;
    for (const char *name : {"cmdRollBack", "cmdSaveAll", "cmdSaveAs", "cmdLoadNew"})
        if (const auto *button = find<QPushButton>(name); button->isEnabled())
            open.append(button->text());
    return open.join(u'|');
}

QWidget *LayoutWindow::editor() const
{
    QList<QWidget *> editors = m_window->findChildren<QWidget *>();
    editors.removeIf([](const QWidget *widget) { return !isCardEditor(widget) || !widget->isVisible(); });
    if (editors.size() > 1)
        qFatal("Several card editors show");
    // Null when no editor is open.
    return editors.value(0);
}

// Gives a point in window coordinates, by default 8 pixels from the left at half height: a target
// 20 high is hit at (8, 10).
QPoint LayoutWindow::placeOf(const QWidget *target, std::optional<QPoint> within) const
{
    QCoreApplication::processEvents(); // layouts settle
    if (!target->isVisible())
        qFatal("%s is hidden", qPrintable(target->objectName()));
    const QPoint place = within.value_or(QPoint(8, target->height() / 2)); // a check box ends with its text
    auto *controls = m_window->findChild<QScrollArea *>();
    // Scrolling moves the target, so the point is translated to the window only afterwards.
    // Targets outside the scroll area need no scrolling.
    if (controls->widget()->isAncestorOf(target)) {
        const QPoint among = target->mapTo(controls->widget(), place);
        controls->ensureVisible(among.x(), among.y());
    }
    return target->mapTo(m_window, place);
}

void LayoutWindow::click(const char *name, Qt::MouseButton button)
{
    QTest::mouseClick(m_window->windowHandle(), button, {}, placeOf(find(name)));
}

void LayoutWindow::doubleClick(const char *name)
{
    QTest::mouseDClick(m_window->windowHandle(), Qt::LeftButton, {}, placeOf(find(name)));
}

void LayoutWindow::clickSlot(const char *grid, const char *slot, int column)
{
    // The rectangle of the cell is measured before placeOf processes events, so the layout has to
    // settle here already.
    QCoreApplication::processEvents();
    const auto *cells = find<Grid>(grid);
    for (int row = 1; row < cells->rowCount(); ++row) {
        if (cells->text(row, 0) == QLatin1StringView(slot)) {
            const QPoint middle = cells->visualItemRect(cells->item(row, column)).center();
            // Item rectangles are relative to the viewport, so the viewport is the target and not
            // the grid.
            return QTest::mouseClick(m_window->windowHandle(), Qt::LeftButton, {}, placeOf(cells->viewport(), middle));
        }
    }
    qFatal("%s has no slot %s", grid, slot);
}

void LayoutWindow::key(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    QTest::keyClick(m_window->windowHandle(), key, modifiers);
}

void LayoutWindow::type(const char *keys)
{
    for (const char letter : QByteArrayView(keys))
        QTest::keyClick(m_window->windowHandle(), letter);
}

// Selects the old text so that the first key replaces it. With empty keys nothing is typed and the
// old text stays.
void LayoutWindow::typeOver(const char *box, const char *keys)
{
    click(box);
    key(Qt::Key_A, Qt::ControlModifier);
    type(keys);
}

// The click selects the cell, the first Return opens its editor and the last one confirms the
// card.
void LayoutWindow::enterCard(const char *grid, const char *slot, const char *card)
{
    clickSlot(grid, slot);
    key(Qt::Key_Return);
    key(Qt::Key_A, Qt::ControlModifier);
    type(card);
    key(Qt::Key_Return);
}

void LayoutWindow::choose(const char *list, const char *entry)
{
    auto *box = find<QComboBox>(list);
    const int index = box->findText(QString::fromLatin1(entry));
    if (index < 0 || !box->isVisible())
        qFatal("%s does not offer %s", list, entry);
    box->setFocus();
    key(Qt::Key_F4);
    // Home makes the start independent of the current entry, so index 2 is reached by two steps
    // down.
    QTest::keyClick(box->view(), Qt::Key_Home);
    for (int i = 0; i < index; ++i)
        QTest::keyClick(box->view(), Qt::Key_Down);
    QTest::keyClick(box->view(), Qt::Key_Return);
    // The popup had taken the activation, and the next keys need the main window active again.
    use(m_window);
}

// Told by the page label that only this kind of window has; page label and turning buttons then go
// by other names.
bool LayoutWindow::isLaterFamily() const
{
    return m_window->findChild<QWidget *>(u"lbPageQN"_s) != nullptr;
}

void LayoutWindow::turnTo(int page)
{
    // The label reads like "2/5", and the part before the slash is the current page. It is read
    // once, so going from 2 to 4 turns twice, and at most one of the loops runs.
    const int shown = text(isLaterFamily() ? "lbPageQN" : "lbPage").section(u'/', 0, 0).toInt();
    for (int step = shown; step < page; ++step)
        turnOn();
    for (int step = shown; step > page; --step)
        click(isLaterFamily() ? "cmdPreviousQN" : "cmdPrevious");
}

// False on the last page, where the button is disabled, so a caller can repeat it to visit the
// remaining pages.
bool LayoutWindow::turnOn()
{
    const char *next = isLaterFamily() ? "cmdNextQN" : "cmdNext";
    if (!find(next)->isEnabled())
        return false;
    click(next);
    return true;
}

SampleLayout::SampleLayout(const char *capture, const char *statements)
{
    layout->DBFileNameDflt = u"ZVLayout80.mdb"_s;
    // The file has to exist and be known to the component before the counts below, which saved
    // reads from it.
    layout->setDBFileName(makeFile(layout->DBFileNameDflt, capture, statements));
    layout->DBPassword = secret(u"SurveyPassword"_s);
    layout->HasWiredForSlots = true;
    layout->WiredForSlots = {saved("SELECT count(*) FROM AllUEM WHERE CardID = 'W_F_Anal'").toInt(),
        saved("SELECT count(*) FROM AllUEM WHERE CardID = 'W_F_Digi'").toInt()};
    // A sum over no rows is null in SQL and ends up as 0 here.
    layout->MUSCON_used = saved("SELECT sum(MUSCON) FROM AllModulesQN WHERE Type IN (6, 8)").toInt();
    layout->MGXpecEngCode = u"QBMX01"_s;
    layout->MGExpanderEngCode = u"EXPANDER"_s;
    // Hides the window when the component asks to be dropped, while the sample keeps the component
    // alive for further checks.
    QObject::connect(layout.get(), &clsLayout::KillLayout, layout.get(), &clsLayout::Hide);
}

SampleLayout::~SampleLayout()
{
    layout.reset();
    deletePending();
}

void SampleLayout::show()
{
    layout->Show();
    use(layout->UserInterfacehWnd());
}

// The statements run after the sample data is written, so a test can change or extend it. The file
// is opened with the same secret that the constructor hands to the component.
QString SampleLayout::makeFile(const QString &name, const char *capture, const char *statements)
{
    const QString file = workFile(name);
    makeSurvey(file, sampleSurvey(QString::fromLatin1(capture)));
    Database(file, secret(u"SurveyPassword"_s)).runScript(QString::fromLatin1(statements));
    return file;
}

// Reads the file and not the component, so changes not yet saved in the window do not appear.
// Several rows are joined by "; ".
QString SampleLayout::saved(const char *query) const
{
    return surveyRows(layout->DBFileName(), QString::fromLatin1(query)).join(u"; "_s);
}
