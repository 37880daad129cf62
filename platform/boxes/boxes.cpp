#include "platform/boxes/boxes.h"

#include "platform/boxes/fontbox.h"
#include "platform/boxes/inputbox.h"
#include "platform/boxes/messagebox.h"
#include "platform/error/error.h"
#include "platform/windows/windows.h"

#include <QDir>
#include <QFileDialog>
#include <QHash>
#include <QHeaderView>
#include <QPrintDialog>
#include <QPrinterInfo>
#include <QScreen>
#include <QStyle>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

Dialogs *replacement = nullptr;

std::function<void()> &stopOnEscape()
{
    static std::function<void()> stop;
    return stop;
}

QHash<QString, ChoiceWindow> &choiceWindows()
{
    static QHash<QString, ChoiceWindow> windows;
    return windows;
}

/// Questions are asked with the normal pointer, also while the program is busy.
class NormalPointer {
public:
    NormalPointer()
    {
        if (QApplication::overrideCursor())
            m_arrow.emplace(Qt::ArrowCursor);
    }

private:
    std::optional<Pointer> m_arrow;
};

/// Shows a box and reads its result. No value when it was cancelled, or closed together with the window under it.
template <class Window, class Read> auto run(Window *made, const Read &read)
{
    const QPointer<Window> box(made);
    const QPointer<QWidget> before(QApplication::activeWindow());
    const NormalPointer pointer;

    std::optional<decltype(read(*made))> result;
    if (box->exec() != QDialog::Rejected && box)
        result = read(*box);
    delete box;
    if (before)
        before->activateWindow();
    return result;
}

/// "BOM Files (*.xls)|*.xls" with the patterns behind the description, where the file dialog looks for them.
QStringList nameFilters(const QString &filter)
{
    const QStringList parts = filter.split(u'|');
    QStringList filters;
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        QStringList patterns = parts[i + 1].split(u';', Qt::SkipEmptyParts);
        patterns.replaceInStrings(u"*.*"_s, u"*"_s); // also files without a point in their name
        filters.append(u"%1 (%2)"_s.arg(parts[i], patterns.join(u' ')));
    }
    return filters;
}

QString runFileDialog(const FileChoice &choice, QFileDialog::AcceptMode accept, QFileDialog::FileMode mode)
{
    auto *dialog = new QFileDialog(windowInFront(), choice.title);
    // The desktop's own dialogs may tell "*.log" from "*.LOG".
    dialog->setOption(QFileDialog::DontUseNativeDialog);
    dialog->setOption(QFileDialog::HideNameFilterDetails);
    dialog->setOption(QFileDialog::DontConfirmOverwrite, !choice.askToReplace);
    dialog->setOption(QFileDialog::ShowDirsOnly, mode == QFileDialog::Directory);
    dialog->setAcceptMode(accept);
    dialog->setFileMode(mode);
    const int titleBar = dialog->style()->pixelMetric(QStyle::PM_TitleBarHeight);
    dialog->resize(QSize(820, 520).boundedTo(dialog->screen()->availableSize() - QSize(0, titleBar)));
    if (auto *files = dialog->findChild<QTreeView *>())
        files->header()->setStretchLastSection(true);
    if (!choice.filter.isEmpty())
        dialog->setNameFilters(nameFilters(choice.filter));
    if (!choice.folder.isEmpty())
        dialog->setDirectory(QDir::cleanPath(choice.folder));
    if (!choice.name.isEmpty())
        dialog->selectFile(choice.name);
    return run(dialog, [](const QFileDialog &shown) { return shown.selectedFiles().value(0); }).value_or(QString());
}

}

Dialogs &dialogs()
{
    static Dialogs real;
    return replacement ? *replacement : real;
}

void setDialogs(Dialogs *other)
{
    replacement = other;
}

EscapeStops::EscapeStops(const std::function<void()> &stop)
    : m_before(std::exchange(stopOnEscape(), stop))
{
}

EscapeStops::~EscapeStops()
{
    stopOnEscape() = m_before;
}

void registerChoice(const QString &window, const ChoiceWindow &show)
{
    choiceWindows().insert(window, show);
}

void Dialogs::leaveWithoutAnswer()
{
    if (stopOnEscape())
        stopOnEscape()();
}

Answer Dialogs::ask(const Box &box)
{
    auto *window = new MessageBox(box, box.title.isEmpty() ? title : box.title, windowInFront());
    const auto answer = run(window, [](const MessageBox &shown) { return static_cast<Answer>(shown.result()); });
    if (!answer && box.buttons == Buttons::YesNo)
        leaveWithoutAnswer();
    return answer.value_or(answerOnEscape(box.buttons).value_or(Answer::Abort));
}

QString Dialogs::input(const Input &input)
{
    auto *window = new InputBox(input, input.title.isEmpty() ? title : input.title, windowInFront());
    const auto text = run(window, [](const InputBox &shown) { return shown.text(); });
    if (!text)
        leaveWithoutAnswer();
    return text.value_or(QString());
}

QString Dialogs::openFile(const FileChoice &choice)
{
    return runFileDialog(choice, QFileDialog::AcceptOpen, QFileDialog::ExistingFile);
}

QString Dialogs::saveFile(const FileChoice &choice)
{
    return runFileDialog(choice, QFileDialog::AcceptSave, QFileDialog::AnyFile);
}

QString Dialogs::folder(const FileChoice &choice)
{
    return runFileDialog(choice, QFileDialog::AcceptOpen, QFileDialog::Directory);
}

std::optional<QStringList> Dialogs::choose(const Choice &choice)
{
    const ChoiceWindow show = choiceWindows().value(choice.window);
    if (!show)
        throw Error(Error::CannotCreateObject, u"There is no window \"%1\""_s.arg(choice.window));
    const NormalPointer pointer;
    const auto answer = show(choice);
    if (!answer)
        leaveWithoutAnswer();
    return answer;
}

bool Dialogs::font(QFont &font, int smallest, int largest)
{
    const auto chosen =
        run(new FontBox(font, smallest, largest, windowInFront()), [](const FontBox &shown) { return shown.chosen(); });
    font = chosen.value_or(font);
    return chosen.has_value();
}

bool Dialogs::printer(QPrinter &printer)
{
    if (QPrinterInfo::availablePrinterNames().isEmpty())
        throw Error(Error::PrinterError, u"No printer is installed"_s);
    auto *dialog = new QPrintDialog(&printer, windowInFront());
    dialog->setOptions(QAbstractPrintDialog::PrintShowPageSize | QAbstractPrintDialog::PrintCollateCopies);
    return run(dialog, [](const QPrintDialog &) { return true; }).has_value();
}
