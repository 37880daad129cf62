#pragma once

#include "platform/lines/vtdisplay.h"

/// Turns what a host sends to one of the emulations into the one language of the emulator: UTF-8 text and the 7-bit
/// sequences of a VT220. Only whole sequences of known kinds and modest size pass, since the emulator trusts its input.
class VtTranslator {
public:
    struct Output {
        QByteArray forEmulator;
        QByteArray answers; ///< for the host
    };

    explicit VtTranslator(VtDisplay::Emulation emulation);

    VtDisplay::Emulation emulation() const { return m_emulation; }

    /// A sequence may be cut anywhere between two calls.
    Output translate(QByteArrayView received);

    /// A key or an answer of the emulator as this emulation sends it.
    QByteArray toHost(QByteArray sequence) const;

private:
    enum class State { Text, Escape, Control, String, Vt52Position };

    bool hasEightBitControls() const;
    void take(quint8 byte);
    void takeControlCode(quint8 code);
    void takeEscape(char byte);
    void takeVt52Escape(char letter);
    void takeControlSequence(char byte);
    void takeVt52Position(char byte);
    void identify();
    void enter(State state);

    VtDisplay::Emulation m_emulation;
    State m_state = State::Text;
    QByteArray m_sequence; ///< since the state was entered
    Output m_output;
};
