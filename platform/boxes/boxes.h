#pragma once

#include "platform/export.h"

#include <functional>
#include <optional>
#include <QFont>
#include <QList>
#include <QString>
#include <QStringList>

class QPixmap;
class QPrinter;
class QWidget;

enum class Icon { None, Information, Exclamation, Critical, Question };
enum class Buttons { Ok, OkCancel, AbortRetryIgnore, YesNoCancel, YesNo };
enum class Answer { Ok = 1, Cancel, Abort, Retry, Ignore, Yes, No };

/// For windows that look like a box.
PLATFORM_EXPORT QPixmap boxIcon(Icon icon, int size, qreal pixelRatio = 1);

/// A message box. CR, LF and CR LF are each one line break, nothing is markup.
struct Box {
    QString text;
    Icon icon = Icon::None;
    Buttons buttons = Buttons::Ok;
    QString title = {}; ///< empty: the title of nearly every box
    Answer preset = {}; ///< default button; none: the first
    int help = 0; ///< F1 opens this topic
    bool helpButton = false;
    bool onTop = false;
};

/// A box for one line of text.
struct Input {
    QString prompt;
    QString title = {};
    QString text = {};
    bool masked = false;
    int help = 0;
};

/// A file or folder box. Filters have the form "BOM Files (*.xls)|*.xls|All files (*.*)|*.*". A new file gets the
/// extension of its filter.
struct FileChoice {
    QString title;
    QString filter = {};
    QString folder = {};
    QString name = {};
    bool askToReplace = false;
};

/// A question that has a window of its own. The window shows it and checks the answer; the caller makes the lines and
/// knows what each stands for.
struct Choice {
    QString window; ///< "FrmUserChoice"
    QString question;
    QStringList lines = {}; ///< to choose from; none: a number is typed
    bool several = false; ///< lines are ticked, any number of them
    QList<int> locked = {}; ///< places of lines that are ticked for good; not in the answer
    int maximum = 0; ///< largest number taken; the smallest is 0
    QStringList notes = {}; ///< the window's other labels, from the top
    QString title = {}; ///< empty: the window's own
};

/// Every question to the user goes through here, so that tests can answer.
class PLATFORM_EXPORT Dialogs {
public:
    virtual ~Dialogs() = default;

    virtual Answer ask(const Box &box);
    /// Null when cancelled; an empty answer is not.
    virtual QString input(const Input &input);
    /// "" when cancelled, as the next two.
    virtual QString openFile(const FileChoice &choice);
    virtual QString saveFile(const FileChoice &choice);
    virtual QString folder(const FileChoice &choice);
    /// No value: closed without an answer.
    virtual std::optional<QStringList> choose(const Choice &choice);
    virtual bool font(QFont &font, int smallest, int largest);
    /// Throws PrinterError when there is none to choose.
    virtual bool printer(QPrinter &printer);

    QString title; ///< title of nearly every box, set once at start-up: "Zarvello 8.0.0"

protected:
    /// Comes back only when no EscapeStops lives.
    static void leaveWithoutAnswer();
};

PLATFORM_EXPORT Dialogs &dialogs();

/// nullptr puts the real ones back.
PLATFORM_EXPORT void setDialogs(Dialogs *replacement);

/// True when there is no such file yet, or the user agrees to replace it.
PLATFORM_EXPORT bool mayWriteOver(const QString &path);

/// While it lives, no question with Yes and No, for a text or with a window of its own can be left without an answer:
/// Esc, Cancel and the close box call `stop`, which ends the work that asks, with an Error.
class PLATFORM_EXPORT EscapeStops {
public:
    explicit EscapeStops(const std::function<void()> &stop);
    ~EscapeStops();
    EscapeStops(const EscapeStops &) = delete;
    EscapeStops &operator=(const EscapeStops &) = delete;

private:
    std::function<void()> m_before;
};

using ChoiceWindow = std::function<std::optional<QStringList>(const Choice &)>;

/// Names the window that answers the choices for it.
PLATFORM_EXPORT void registerChoice(const QString &window, const ChoiceWindow &show);

/// Opens the help window at a topic; 0: its contents.
PLATFORM_EXPORT void showHelp(int context);
PLATFORM_EXPORT void closeHelp();

/// Help belongs to the window in front, so no box may belong to help.
bool isHelp(const QWidget *window);
