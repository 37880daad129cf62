#pragma once

#include <initializer_list>
#include <QList>
#include <QObject>
#include <QStringList>

/// A piece of rich text. Made from a plain text or a number it shows just that, whatever characters there are; a line
/// break becomes a blank.
class Rtf {
public:
    Rtf() = default;
    Rtf(const QString &text);
    Rtf(const char16_t *text);
    Rtf(int number);

    /// What is rich text already.
    static Rtf fromCode(const QString &code);

    /// Cells with a tab between each two.
    static Rtf cells(const QList<Rtf> &cells);

    /// Three cells: the label, a colon and the value.
    static Rtf labelled(const Rtf &label, const Rtf &value);

    Rtf italic(bool on = true) const;
    Rtf struckThrough() const;
    Rtf highlighted() const;

    /// With the end of its paragraph.
    Rtf paragraph() const;

    const QString &code() const { return m_code; }

    friend Rtf operator+(const Rtf &left, const Rtf &right) { return fromCode(left.m_code + right.m_code); }

private:
    QString m_code;
};

/// Puts a report together. Every paragraph, format and list of tab stops gets a line of its own, so that one can be
/// replaced in the file later on. Scripts know the writer as "fromPrjTs".
class RtfWriter : public QObject {
    Q_OBJECT
public:
    enum Format { Notice, Product, Title, Rule, Heading, SubHeading, Body, BoldBody, FixedPitch };

    /// In twips from the left margin.
    using TabStops = QList<int>;

    /// The last line of a report.
    static constexpr QStringView EndLine = uR"(\pard\ql\plain\f0\fs20\{end of file\} \par })";

    /// The first lines of a report. Its body is set in the given font. Only a report with a grid may use FixedPitch.
    void begin(const QString &bodyFont, bool hasGrid);

    /// The place of the maker's logo.
    void picture();

    /// Holds for the paragraphs that follow.
    void format(Format format, const TabStops &stops = {});
    void tabStops(const TabStops &stops);

    void line(const Rtf &text = {});
    void row(const QList<Rtf> &cells);
    void labelled(const Rtf &label, const Rtf &value);

    /// The heading of a section and the space below it.
    void heading(const Rtf &text);

    /// Rows of bold column titles; the table's own rows may follow.
    void tableHead(const TabStops &stops, std::initializer_list<QList<Rtf>> titles, const TabStops &bodyStops = {});

    /// A short line across the middle of the page, and space below it.
    void rule();

    /// Adds a line that is rich text already.
    Q_INVOKABLE void WriteLine(const QString &code = {});

    const QStringList &lines() const { return m_lines; }

private:
    QStringList m_lines;
};
