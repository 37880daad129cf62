#pragma once

#include <deque>
#include <QPoint>
#include <QString>
#include <vector>
#include <vterm.h>

/// The emulator with the text that it has written: the screen and, before it, the lines that scrolled off.
/// The library's own screen copies every cell for each new line, so this one keeps the cells itself.
class VtScreen {
public:
    enum Style : quint8 { Bold = 1, Underline = 2, Reverse = 4 };
    struct Cell {
        char16_t character = u' ';
        quint8 style = 0;
        bool operator==(const Cell &) const = default;
    };
    using Row = std::vector<Cell>; ///< the cells behind its end are blank

    static constexpr int KeptLines = 5000;

    VtScreen();
    ~VtScreen();
    Q_DISABLE_COPY_MOVE(VtScreen)

    /// What VtTranslator let through.
    void write(QByteArrayView bytes);
    void press(VTermKey key);
    /// Keys and answers for the host.
    QByteArray takeOutput();

    /// Up to the cursor's line, or the last one with text.
    int lineCount() const;
    const Row &line(int number) const { return m_lines[number]; }
    /// Lines given up since the last call.
    int takeDropped() { return std::exchange(m_dropped, 0); }
    int widestLine() const { return m_widest; }

    /// Column and line.
    QPoint cursor() const;
    bool isCursorVisible() const { return m_cursorVisible; }

    static QString textOf(const Row &row);

private:
    Row &screenRow(int row);
    void put(VTermPos place, uint32_t character);
    void erase(VTermRect area);
    void scrollRows(VTermRect area, int up);
    void scrollColumns(VTermRect area, int left);
    void setStyle(VTermAttr attribute, const VTermValue &value);
    static VTermStateCallbacks makeCallbacks();

    VTerm *m_emulator;
    std::deque<Row> m_lines;
    QByteArray m_output;
    quint8 m_style = 0;
    bool m_cursorVisible = true;
    int m_dropped = 0;
    int m_widest = 0;
};
