#include "platform/boxes/boxes.h"

#include "platform/boxes/filebox.h"
#include "platform/boxes/fontbox.h"
#include "platform/boxes/inputbox.h"
#include "platform/boxes/messagebox.h"
#include "platform/error/error.h"
#include "platform/windows/windows.h"

#include <QDir>
#include <QHash>
#include <QPrintDialog>
#include <QPrinterInfo>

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

QString runFileBox(const FileChoice &choice, QFileDialog::AcceptMode accept, QFileDialog::FileMode mode)
{
    auto *box = new FileBox(choice, accept, mode, windowInFront());
    return run(box, [](const FileBox &shown) { return shown.path(); }).value_or(QString());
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
    return runFileBox(choice, QFileDialog::AcceptOpen, QFileDialog::ExistingFile);
}

QString Dialogs::saveFile(const FileChoice &choice)
{
    return runFileBox(choice, QFileDialog::AcceptSave, QFileDialog::AnyFile);
}

QString Dialogs::folder(const FileChoice &choice)
{
    return runFileBox(choice, QFileDialog::AcceptOpen, QFileDialog::Directory);
}

bool mayWriteOver(const QString &path)
{
    const Box question = {.text = QDir::toNativeSeparators(path) + u" already exists.\rDo you want to replace it?"_s,
        .icon = Icon::Exclamation,
        .buttons = Buttons::YesNo};
    return !QFileInfo::exists(path) || dialogs().ask(question) == Answer::Yes;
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
