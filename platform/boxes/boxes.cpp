#include "platform/boxes/boxes.h"

#include "platform/error/error.h"

#include <QFileDialog>
#include <QFontDialog>
#include <QHash>
#include <QInputDialog>
#include <QMessageBox>
#include <QPrintDialog>

using namespace Qt::StringLiterals;

namespace {

Dialogs *replacement = nullptr;

QHash<QString, ChoiceWindow> &choiceWindows()
{
    static QHash<QString, ChoiceWindow> windows;
    return windows;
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

void registerChoice(const QString &window, const ChoiceWindow &show)
{
    choiceWindows().insert(window, show);
}

Answer Dialogs::ask(const Box &box)
{
    QMessageBox::information(nullptr, box.title.isEmpty() ? title : box.title, box.text);
    return Answer::Ok;
}

QString Dialogs::input(const Input &input)
{
    return QInputDialog::getText(nullptr, input.title, input.prompt);
}

QString Dialogs::openFile(const FileChoice &choice)
{
    return QFileDialog::getOpenFileName(nullptr, choice.title);
}

QString Dialogs::saveFile(const FileChoice &choice)
{
    return QFileDialog::getSaveFileName(nullptr, choice.title);
}

QString Dialogs::folder(const FileChoice &choice)
{
    return QFileDialog::getExistingDirectory(nullptr, choice.title);
}

std::optional<QStringList> Dialogs::choose(const Choice &choice)
{
    const ChoiceWindow show = choiceWindows().value(choice.window);
    if (!show)
        throw Error(Error::CannotCreateObject, u"No window named "_s + choice.window);
    return show(choice);
}

bool Dialogs::font(QFont &font, int, int)
{
    bool chosen = false;
    font = QFontDialog::getFont(&chosen, font);
    return chosen;
}

bool Dialogs::printer(QPrinter &printer)
{
    return QPrintDialog(&printer).exec() == QDialog::Accepted;
}
