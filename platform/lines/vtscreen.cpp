/*
 * Keeps the characters of a terminal and the lines that have scrolled off it. write feeds bytes to
 * libvterm, which interprets them and calls back into put, erase, scrollRows, scrollColumns and
 * setStyle. m_lines holds both parts in one sequence: its last TerminalRows rows are the screen,
 * and those before are the history. What the emulator has to say to the host gathers in m_output
 * until takeOutput.
 */
#include "platform/lines/vtscreen.h"

#include "platform/lines/line.h"

#include <algorithm>

namespace {

constexpr qsizetype LargestBlock = 4096; // the emulator takes four times a block's size from the stack

VtScreen &screenOf(void *user)
{
    return *static_cast<VtScreen *>(user);
}

// Rows are kept without blanks at their end; lineCount relies on an empty row being a blank one.
void trim(VtScreen::Row &row)
{
    while (!row.empty() && row.back() == VtScreen::Cell())
        row.pop_back();
}

/// Moves the items towards the front, or back for a negative count; those that come in are blank.
template <class Iterator> void shift(Iterator first, Iterator last, int count)
{
    // Five items moved by 2: the last three come to the front and two blanks follow. With a count
    // as large as the range nothing moves, but the returned iterator makes fill blank it all.
    if (count > 0)
        std::fill(std::shift_left(first, last, count), last, std::iter_value_t<Iterator>());
    else
        std::fill(first, std::shift_right(first, last, -count), std::iter_value_t<Iterator>());
}

/// An area can come with edges beyond the screen, or crossed.
VTermRect onScreen(VTermRect area)
{
    area.start_row = std::clamp(area.start_row, 0, TerminalRows);
    // Never before the start, so a crossed area becomes an empty one: rows 10 to 5 turn into 10 to
    // 10.
    area.end_row = std::clamp(area.end_row, area.start_row, TerminalRows);
    area.start_col = std::clamp(area.start_col, 0, TerminalColumns);
    area.end_col = std::clamp(area.end_col, area.start_col, TerminalColumns);
    return area;
}

}

VtScreen::VtScreen()
    : m_emulator(vterm_new(TerminalRows, TerminalColumns))
    , m_lines(TerminalRows)
{
    // The emulator keeps the addresses of the callbacks and of this object, so the table is static
    // and the screen must not move.
    static const VTermStateCallbacks callbacks = makeCallbacks();
    const auto collect = [](const char *bytes, size_t length, void *user) {
        screenOf(user).m_output.append(bytes, qsizetype(length));
    };
    vterm_set_utf8(m_emulator, 1);
    vterm_output_set_callback(m_emulator, collect, this);
    VTermState *state = vterm_obtain_state(m_emulator);
    vterm_state_set_callbacks(state, &callbacks, this);
    // After the callbacks are set, so that the first state, such as a visible cursor, arrives
    // here.
    vterm_state_reset(state, 1);
}

VtScreen::~VtScreen()
{
    vterm_free(m_emulator);
}

/// Each answers 1 for "done".
VTermStateCallbacks VtScreen::makeCallbacks()
{
    VTermStateCallbacks callbacks = {};
    callbacks.putglyph = [](VTermGlyphInfo *glyph, VTermPos place, void *user) {
        screenOf(user).put(place, glyph->chars[0]);
        return 1;
    };
    callbacks.scrollrect = [](VTermRect area, int up, int left, void *user) {
        if (up != 0)
            screenOf(user).scrollRows(onScreen(area), up);
        if (left != 0)
            screenOf(user).scrollColumns(onScreen(area), left);
        return 1;
    };
    callbacks.erase = [](VTermRect area, int, void *user) {
        screenOf(user).erase(onScreen(area));
        return 1;
    };
    callbacks.setpenattr = [](VTermAttr attribute, VTermValue *value, void *user) {
        screenOf(user).setStyle(attribute, *value);
        return 1;
    };
    callbacks.settermprop = [](VTermProp property, VTermValue *value, void *user) {
        if (property != VTERM_PROP_CURSORVISIBLE)
            return 0;
        screenOf(user).m_cursorVisible = value->boolean;
        return 1;
    };
    return callbacks;
}

void VtScreen::write(QByteArrayView bytes)
{
    while (!bytes.isEmpty()) {
        qsizetype size = qMin(bytes.size(), LargestBlock);
        // If the block ends after the first of the three bytes of a euro sign, it grows by two,
        // from 4096 to 4098.
        while (size < bytes.size() && (bytes[size] & 0xc0) == 0x80) // not within a character
            ++size;
        vterm_input_write(m_emulator, bytes.data(), size);
        bytes = bytes.sliced(size);
    }
}

void VtScreen::press(VTermKey key)
{
    vterm_keyboard_key(m_emulator, key, VTERM_MOD_NONE);
}

QByteArray VtScreen::takeOutput()
{
    return std::exchange(m_output, {});
}

int VtScreen::lineCount() const
{
    // Blank rows below the cursor do not count: a fresh screen has one line.
    const int atLeast = cursor().y() + 1;
    int count = int(m_lines.size());
    while (count > atLeast && m_lines[count - 1].empty())
        --count;
    return count;
}

QPoint VtScreen::cursor() const
{
    VTermPos place = {};
    vterm_state_get_cursorpos(vterm_obtain_state(m_emulator), &place);
    return {place.col, int(m_lines.size()) - TerminalRows + std::clamp(place.row, 0, TerminalRows - 1)};
}

QString VtScreen::textOf(const Row &row)
{
    QString text;
    for (const Cell &cell : row)
        text += QChar(cell.character);
    while (text.endsWith(u' '))
        text.chop(1);
    return text;
}

VtScreen::Row &VtScreen::screenRow(int row)
{
    return m_lines[m_lines.size() - TerminalRows + row];
}

void VtScreen::put(VTermPos place, uint32_t character)
{
    if (place.row < 0 || place.row >= TerminalRows || place.col < 0 || place.col >= TerminalColumns)
        return;
    Row &row = screenRow(place.row);
    if (int(row.size()) <= place.col)
        row.resize(place.col + 1);
    row[place.col] = {char16_t(character), m_style};
    m_widest = qMax(m_widest, place.col + 1);
}

void VtScreen::erase(VTermRect area)
{
    for (int number = area.start_row; number < area.end_row; ++number) {
        Row &row = screenRow(number);
        for (int column = area.start_col; column < qMin(area.end_col, int(row.size())); ++column)
            row[column] = {};
        trim(row);
    }
}

void VtScreen::scrollRows(VTermRect area, int up)
{
    // Only a scroll of the full height upwards moves lines into the history; all others shift rows
    // in place, and what leaves the area is lost.
    if (up < 0 || area.start_row > 0 || area.end_row < TerminalRows) {
        const auto top = m_lines.end() - TerminalRows;
        return shift(top + area.start_row, top + area.end_row, up);
    }
    // Blank rows at the end push the top ones into the history. Without the limit, a huge count
    // would fill it with blank lines.
    m_lines.resize(m_lines.size() + qMin(up, TerminalRows));
    for (; m_lines.size() > KeptLines + TerminalRows; ++m_dropped)
        m_lines.pop_front();
}

void VtScreen::scrollColumns(VTermRect area, int left)
{
    for (int number = area.start_row; number < area.end_row; ++number) {
        Row &row = screenRow(number);
        // The area may reach beyond the stored cells, so the row gets its full width first and
        // loses the blanks afterwards.
        row.resize(TerminalColumns);
        shift(row.begin() + area.start_col, row.begin() + area.end_col, left);
        trim(row);
        m_widest = qMax(m_widest, int(row.size()));
    }
}

void VtScreen::setStyle(VTermAttr attribute, const VTermValue &value)
{
    // Changes only what put writes from now on; colours and other attributes are passed over.
    const auto set = [this](Style style, bool on) { m_style = on ? m_style | style : m_style & ~style; };
    if (attribute == VTERM_ATTR_BOLD)
        set(Bold, value.boolean);
    else if (attribute == VTERM_ATTR_UNDERLINE)
        set(Underline, value.number != 0);
    else if (attribute == VTERM_ATTR_REVERSE)
        set(Reverse, value.boolean);
}
