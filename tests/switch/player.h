#pragma once

#include <QJsonObject>

/// Tells whoever started the switch what happens: a line of a word and a text.
void report(const char *word, const QByteArray &text = {});
/// "-": standard output. Without a call nothing is reported.
bool reportTo(const QString &file);

/// What goes wrong in the middle of a session, once. Only a user without access is denied an overlay each time.
struct Mishap {
    enum Kind { None, Hang, HangUntilCr, Drop, Conflict, Denial, Loss, Repeat };
    Kind kind = None;
    QByteArray command;
    int countdown = 1; ///< it strikes when the command comes for this time
};

/// The switch's side of one session, played from its data.
class Player {
public:
    Player(const QJsonObject &states, const QString &start, Mishap &mishap);

    QByteArray greeting() const;
    /// The echo and the answers.
    QByteArray take(QByteArrayView typed);
    /// The line is to be dropped behind what take() gave.
    bool hasDropped() const { return m_trouble == Mishap::Drop; }

private:
    QJsonObject state() const;
    QByteArray prompt() const;
    QByteArray endCommand();
    QByteArray answer(const QByteArray &command);

    QJsonObject m_states;
    QString m_state;
    Mishap &m_mishap;
    Mishap::Kind m_trouble = Mishap::None;
    QByteArray m_command;
    QByteArray m_heldBack;
    QByteArray m_late;
    bool m_behindCr = false;
};
