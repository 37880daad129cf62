/*
 * Runs a state machine over the host's bytes, one at a time, and sorts them into input for the
 * emulator and answers for the host. Each printable byte goes to the handler of the current state,
 * which gathers a sequence in m_sequence and passes it on once it is whole and known; an unknown
 * one is dropped. State and sequence outlive a call of translate, while the output is handed over
 * at its end. toHost works the other way, for keys and answers.
 */
#include "platform/lines/vttranslator.h"

#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

enum Code : quint8 { BEL = 7, BS = 8, SO = 14, SI = 15, CAN = 24, SUB = 26, ESC = 27, DEL = 127 };

/// What has not ended by then is taken for noise, and the text behind it is shown.
constexpr qsizetype LongestSequence = 256;

struct Vt52Command {
    char letter;
    const char *sequence;
};

constexpr Vt52Command Vt52Commands[] = {
    {'A', "\033[A"}, {'B', "\033[B"}, {'C', "\033[C"}, {'D', "\033[D"}, // cursor up, down, right, left
    {'F', "\033(0"}, {'G', "\033(B"}, // graphics on, off
    {'H', "\033[H"}, {'I', "\033M"}, // home, reverse line feed
    {'J', "\033[J"}, {'K', "\033[K"}, // erase to the end of the screen, of the line
};

bool isOneOf(char byte, QByteArrayView choices)
{
    return choices.contains(byte);
}

/// The part behind "ESC [". The emulator has room for 16 parameters and does not count them.
bool isKnownControl(const QByteArray &sequence)
{
    // At most twelve parameters of up to four digits pass: "1;31m" and "?25h" do, "12345A" does
    // not.
    static const QRegularExpression known(uR"(^(\d{0,4}(;\d{0,4}){0,11}[@A-HJ-MPSTXZ`ad-hlmnr])"
                                          uR"(|\?\d{0,4}(;\d{0,4}){0,11}[hlJK]|!p)$)"_s);
    return known.match(QString::fromLatin1(sequence)).hasMatch();
}

}

VtTranslator::VtTranslator(VtDisplay::Emulation emulation)
    : m_emulation(emulation)
{
}

bool VtTranslator::hasEightBitControls() const
{
    return m_emulation == VtDisplay::Vt220EightBit || m_emulation == VtDisplay::Vt320EightBit;
}

VtTranslator::Output VtTranslator::translate(QByteArrayView received)
{
    m_output.forEmulator.reserve(received.size());
    for (const char byte : received)
        take(quint8(byte));
    // Leaves an empty output for the next call; m_state and m_sequence stay, so a sequence cut in
    // two goes on there.
    return std::exchange(m_output, {});
}

QByteArray VtTranslator::toHost(QByteArray sequence) const
{
    if (m_emulation == VtDisplay::Tty)
        return {};
    // Without its middle byte "ESC [ A" becomes "ESC A"; a sequence of another length sends
    // nothing.
    if (m_emulation == VtDisplay::Vt52) // it has the arrows and the first function keys
        return sequence.size() == 3 ? sequence.remove(1, 1) : QByteArray();
    if (hasEightBitControls())
        return sequence.replace("\033[", "\x9b").replace("\033O", "\x8f");
    return sequence;
}

void VtTranslator::enter(State state)
{
    m_state = state;
    m_sequence.clear();
}

void VtTranslator::take(quint8 byte)
{
    if (byte < ' ')
        return takeControlCode(byte);
    if (byte == DEL)
        return;
    // An 8-bit control is short for ESC and the byte less 0x40: 0x9b stands for "ESC [".
    if (byte >= 0x80 && byte < 0xa0 && hasEightBitControls()) {
        enter(State::Escape);
        return takeEscape(char(byte - 0x40));
    }
    // A high byte belongs to no sequence but a string, and a sequence at the limit is given up.
    // Either way this byte is then handled as text.
    if (m_sequence.size() >= LongestSequence || (byte >= 0x80 && m_state != State::String))
        enter(State::Text);

    const char character = char(byte);
    switch (m_state) {
    // Beyond ASCII each byte is decoded by itself and sent on as UTF-8, unless it gives a control
    // character, which the emulator could take for a command.
    case State::Text:
        if (byte < 0x80)
            m_output.forEmulator += character;
        else if (const QString text = fromAnsi({&character, 1}); text[0].category() != QChar::Other_Control)
            m_output.forEmulator += text.toUtf8();
        break;
    case State::Escape:
        return m_emulation == VtDisplay::Vt52 ? takeVt52Escape(character) : takeEscape(character);
    case State::Control:
        return takeControlSequence(character);
    case State::String:
        m_sequence += character;
        break;
    case State::Vt52Position:
        return takeVt52Position(character);
    }
}

void VtTranslator::takeControlCode(quint8 code)
{
    const bool hasSequences = m_emulation != VtDisplay::Tty;
    // A line end closes a string too, so that one without its terminator does not swallow the
    // lines behind it.
    const bool endsString = m_state == State::String && (code == BEL || code == '\r' || code == '\n');
    if (code == ESC && hasSequences)
        enter(State::Escape);
    else if (code == CAN || code == SUB || endsString)
        enter(State::Text);

    // These go through even amid a sequence, which then continues: a line feed inside "ESC [ 5 A"
    // comes out before the sequence does.
    if ((code >= BS && code <= '\r') || ((code == SO || code == SI) && m_emulation >= VtDisplay::Vt100))
        m_output.forEmulator += char(code);
}

void VtTranslator::takeEscape(char byte)
{
    m_sequence += byte;
    if (byte < '0') // an intermediate byte
        return;

    // enter() clears m_sequence, so the copy comes first; the branches below may then choose
    // another state than Text.
    const QByteArray sequence = m_sequence;
    enter(State::Text);
    const bool choosesCharacterSet = sequence.size() == 2 && isOneOf(sequence[0], "()") && isOneOf(byte, "0AB");
    if (choosesCharacterSet || (sequence.size() == 1 && isOneOf(byte, "78=>DEHMc")))
        m_output.forEmulator += char(ESC) + sequence;
    else if (sequence == "[")
        enter(State::Control);
    else if (sequence == "Z")
        identify();
    else if (sequence.size() == 1 && isOneOf(byte, "PX]^_"))
        enter(State::String);
}

void VtTranslator::takeControlSequence(char byte)
{
    m_sequence += byte;
    if (byte < '@')
        return;
    // Answered here and kept from the emulator, because the answer depends on the emulation.
    if (m_sequence == "c" || m_sequence == "0c")
        identify();
    else if (isKnownControl(m_sequence))
        m_output.forEmulator += "\033[" + m_sequence;
    enter(State::Text);
}

void VtTranslator::takeVt52Escape(char letter)
{
    enter(letter == 'Y' ? State::Vt52Position : State::Text);
    if (letter == 'Z')
        identify();
    for (const Vt52Command &command : Vt52Commands)
        if (command.letter == letter)
            m_output.forEmulator += command.sequence;
}

/// Row and column are one character each; a blank is the first.
void VtTranslator::takeVt52Position(char byte)
{
    m_sequence += byte;
    if (m_sequence.size() < 2)
        return;
    // A blank gives 1 and '%' gives 6, so "% " becomes "ESC [6;1H".
    const auto number = [](char place) { return QByteArray::number(place - ' ' + 1); };
    m_output.forEmulator += "\033[" + number(m_sequence[0]) + ';' + number(m_sequence[1]) + 'H';
    enter(State::Text);
}

void VtTranslator::identify()
{
    // The comparison below relies on the order of VtDisplay::Emulation. toHost shortens "ESC [" to
    // one byte for the 8-bit emulations.
    if (m_emulation == VtDisplay::Vt52)
        m_output.answers += "\033/Z";
    else if (m_emulation == VtDisplay::Vt100)
        m_output.answers += "\033[?1;2c";
    else
        m_output.answers += toHost(m_emulation < VtDisplay::Vt320 ? "\033[?62c" : "\033[?63c");
}
