/*
 * Turns the state after a load into a flat list of facts, each a path with a value, and compares
 * it with the facts that a capture's JSON file expects. CaptureFacts reads such a file, and its
 * prepare queues the answers for the dialogs before the load runs. LoadResult collects facts from
 * its three records through visitMembers, and its fill goes the opposite way with a Filler. For a
 * new capture, factsLike selects the facts to keep and factsText writes them in the form that
 * fromFile reads.
 */
#include "tests/support/facts.h"

#include "tests/support/preparedanswers.h"

#include <QFile>
#include <QHash>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

/// The path without positions: "glbISMs.sTotal" for the totals of all licences.
QString fieldOf(QString path)
{
    static const QRegularExpression position(u"\\[\\d+\\]"_s);
    return path.remove(position);
}

// Both glbLoops[3].sLoopType and glbLoops.size() give glbLoops. A path with neither a point nor a
// bracket is returned whole, as left() does for the position -1.
QString memberOf(const QString &path)
{
    static const QRegularExpression nameEnd(u"[.[]"_s);
    return path.left(path.indexOf(nameEnd));
}

/// A value as the files write it: texts in quotes, with their control characters escaped.
QString written(const QJsonValue &value)
{
    // A JSON document is made from an array or object here, not from a single value, so the value
    // is wrapped in an array and the two brackets are cut off again.
    const QByteArray list = QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact);
    return QString::fromUtf8(list.sliced(1, list.size() - 2));
}

/// A list that the object lacks stays as it is.
void takeAnswersAndWarnings(const QJsonObject &content, CaptureFacts &expected)
{
    // A list that is present but empty does clear the earlier one.
    if (content.contains("answers"_L1))
        expected.answers.clear();
    for (const QJsonValue answer : content["answers"_L1].toArray())
        expected.answers.append({answer["text"_L1].toString(), answer["reply"_L1].toString()});
    if (content.contains("warnings"_L1))
        expected.warnings = content["warnings"_L1].toVariant().toStringList();
}

/// Puts facts into the records that it visits, each into the first that has its path.
class Filler {
public:
    explicit Filler(const QList<Fact> &facts)
    {
        static const QRegularExpression position(u"\\[(\\d+)\\]"_s);
        for (const Fact &fact : facts) {
            m_values.insert(fact.path, fact.value);
            for (const QRegularExpressionMatch &match : position.globalMatch(fact.path)) {
                // The key is the path up to the bracket, so nested lists get sizes of their own:
                // a[1].b[2].c asks for 2 items in a and 3 in a[1].b.
                int &size = m_sizes[fact.path.left(match.capturedStart())];
                size = std::max(size, match.captured(1).toInt() + 1);
            }
        }
    }

    void value(const QString &path, auto &plain)
    {
        // Taking the value removes it, so a later record with the same path keeps what it has. A
        // member without a fact stays unchanged. QVariant converts the JSON number or text to the
        // type of the member.
        if (m_values.contains(path))
            plain = m_values.take(path).toVariant().value<std::remove_reference_t<decltype(plain)>>();
    }

    void property(const QString &path, QObject &object, const QMetaProperty &property)
    {
        if (m_values.contains(path))
            property.write(&object, m_values.take(path).toVariant());
    }

    template <class Item> void list(const QString &path, QList<Item> &items) const
    {
        // Called before the items are visited, so they exist when their values arrive. A fact for
        // size() wins over the size derived from positions; with neither, the list becomes empty.
        items.resize(m_values.value(path + u".size()"_s, m_sizes.value(path)).toInt());
        // Items that are shared pointers are null after the resize, and visitMembers dereferences
        // them, so each gets an object here.
        if constexpr (requires(Item item) { item.reset(); })
            for (Item &item : items)
                item = std::make_shared<typename Item::element_type>();
    }

    // An array has a fixed size, so there is nothing to prepare.
    template <class Item, std::size_t size> void list(const QString &, std::array<Item, size> &) const { }

private:
    // The facts not yet placed, by path.
    QHash<QString, QJsonValue> m_values;
    QHash<QString, int> m_sizes; // of lists, as their items need it
};

}

QString testData(const QString &name)
{
    return QStringLiteral(PROJECT_FOLDER "tests/data/") + name;
}

PartCodes shippedPartCodes()
{
    return PartCodes::fromFile(QStringLiteral(PROJECT_FOLDER "data/constants.tsv"));
}

CaptureFacts CaptureFacts::of(const QString &capture)
{
    return fromFile(testData(u"logs/%1.facts.json"_s.arg(capture)));
}

CaptureFacts CaptureFacts::fromFile(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("Cannot read %s", qUtf8Printable(file.fileName()));
    const QByteArray text = file.readAll();
    QJsonParseError fault;
    const QJsonObject content = QJsonDocument::fromJson(text, &fault).object();
    // A file that cannot be read or parsed ends the whole test program, since there would be
    // nothing to compare with.
    if (fault.error != QJsonParseError::NoError)
        qFatal("%s, byte %d: %s", qUtf8Printable(path), fault.offset, qUtf8Printable(fault.errorString()));

    CaptureFacts result;
    takeAnswersAndWarnings(content, result);

    // A JSON object sorts its keys, so their order comes from the text.
    const QJsonObject facts = content["facts"_L1].toObject();
    static const QRegularExpression key(u"\"([^\"]+)\"\\s*:"_s);
    // The pattern also finds keys such as "answers" or "reply"; those that are no key of the facts
    // object are passed over.
    for (const QRegularExpressionMatch &match : key.globalMatch(QString::fromUtf8(text)))
        if (const auto fact = facts.constFind(match.captured(1)); fact != facts.constEnd())
            result.facts.append({fact.key(), fact.value()});
    return result;
}

void CaptureFacts::except(const QJsonObject &exceptions)
{
    takeAnswersAndWarnings(exceptions, *this);
    const QJsonObject others = exceptions["facts"_L1].toObject();
    for (auto other = others.begin(); other != others.end(); ++other) {
        // A fact that is already there keeps its place and gets the new value; others go to the
        // end.
        if (const auto fact = std::ranges::find(facts, other.key(), &Fact::path); fact != facts.end())
            fact->value = other.value();
        else
            facts.append({other.key(), other.value()});
    }
}

void CaptureFacts::prepare(PreparedAnswers &dialogs) const
{
    // A reply with one of these four words presses a button; everything else is passed on as text,
    // such as a file name or a chosen line.
    static const QHash<QString, Answer> buttons = {
        {u"OK"_s, Answer::Ok}, {u"Cancel"_s, Answer::Cancel}, {u"Yes"_s, Answer::Yes}, {u"No"_s, Answer::No}};
    for (const Reply &answer : answers)
        if (buttons.contains(answer.reply))
            dialogs.expect(answer.text, buttons.value(answer.reply));
        else
            dialogs.expect(answer.text, answer.reply);
}

QString CaptureFacts::siteLocation() const
{
    for (const Fact &fact : facts)
        if (fact.path == u"glbSiteLocation")
            return fact.value.toString();
    return u"Netherlands"_s;
}

QList<Fact> LoadResult::facts() const
{
    QList<Fact> facts = factsOf(site) + factsOf(load) + factsOf(settings);
    QSet<QString> known;
    // Inserting a known path leaves the size of the set unchanged, which marks the fact as a
    // repetition. The first one stays, so the site wins over the load, and the load over the
    // settings.
    facts.removeIf([&known](const Fact &fact) {
        const auto before = known.size();
        known.insert(fact.path);
        return known.size() == before;
    });
    return facts;
}

void LoadResult::fill(const QList<Fact> &facts)
{
    // One filler serves all three records in the same order as in facts(), so a shared name is
    // filled where facts() reads it.
    Filler filler(facts);
    visitMembers({}, site, filler);
    visitMembers({}, load, filler);
    visitMembers({}, settings, filler);
}

// Goes through the expected facts only: what was found beyond them is not reported.
QStringList differences(const QList<Fact> &expected, const QList<Fact> &found, const QStringList &members)
{
    QHash<QString, QJsonValue> values;
    for (const Fact &fact : found)
        values.insert(fact.path, fact.value);

    const auto counts = [&members](const QString &path) {
        // The point at the end of both texts makes whole names match: glbISMs[2].sTotal becomes
        // glbISMs.sTotal. and belongs to glbISMs, while a longer name that merely begins with
        // glbISMs does not.
        const QString field = fieldOf(path) + u'.';
        return members.isEmpty()
            || std::ranges::any_of(members, [&](const QString &member) { return field.startsWith(member + u'.'); });
    };

    QStringList lines;
    for (const Fact &fact : expected) {
        const auto value = values.constFind(fact.path);
        // JSON values of different types differ, so the number 4 is not the text "4".
        if (!counts(fact.path) || (value != values.constEnd() && *value == fact.value))
            continue;
        lines.append(u"%1: found %2, expected %3"_s.arg(
            fact.path, value == values.constEnd() ? u"nothing"_s : written(*value), written(fact.value)));
    }
    return lines;
}

QList<Fact> factsLike(const QList<Fact> &sample, const QList<Fact> &found)
{
    QStringList members;
    QSet<QString> fields;
    QSet<QString> paths;
    for (const Fact &fact : sample) {
        const QString member = memberOf(fact.path);
        if (!members.contains(member))
            members.append(member);
        fields.insert(fieldOf(fact.path));
        paths.insert(fact.path);
    }

    // Where a sample leaves out the size of a list, it has only some of the items, and so has the new capture.
    QHash<QString, QList<Fact>> byMember;
    for (const Fact &fact : found) {
        const QString member = memberOf(fact.path);
        // If the sample has glbLoops.size() and glbLoops[0].sLoopType, then glbLoops[7].sLoopType
        // is taken too. Without the size, only the very paths of the sample are.
        if (paths.contains(fact.path) || (paths.contains(member + u".size()"_s) && fields.contains(fieldOf(fact.path))))
            byMember[member].append(fact);
    }

    // The members follow the order of the sample; within a member the facts keep the order in
    // which they were found.
    QList<Fact> facts;
    for (const QString &member : std::as_const(members))
        facts += byMember.value(member);
    return facts;
}

QByteArray factsText(const QList<Fact> &facts)
{
    QStringList lines;
    for (const Fact &fact : facts)
        lines.append(u"  \"%1\": %2"_s.arg(fact.path, written(fact.value)));
    return (u" \"facts\": {\n"_s + lines.join(u",\n"_s) + u"\n }"_s).toUtf8();
}
