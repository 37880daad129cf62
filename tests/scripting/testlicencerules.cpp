/*
 * Runs the licence rules of the installed database as scripts against made-up switches. The
 * scripts are built once; each data row then loads a switch into the shared data and the licences,
 * runs the procedures of one kind and reads what each licence reports. All rows work on the same
 * licence objects, so load() has to come first in every test to wipe what the last row left. The
 * tests look at the ordered and shown quantities, at allocations by the user and at licences
 * without a limit.
 */
#include "app/common/state/licences.h"
#include "platform/script/script.h"
#include "platform/text/text.h"
#include "scripting/ismoutput.h"
#include "scripting/ismoutputcalcul.h"
#include "tests/scripting/installedrules.h"
#include "tests/support/preparedanswers.h"

#include <algorithm>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// A switch for which the rules are tried.
struct Site {
    qint16 size;
    qint16 model;
    double release;
    QString target;
    QString limits; ///< key of its licence limits
    QString region = {};
    QString location = {};
    bool printsLicences = true;
};

// What load() gives a licence: total and used go in as printed text, with the difference as what
// is left, and calculated goes in as a number.
struct Quantities {
    Licence::Position licence;
    int total;
    int used;
    int calculated;
};

// AcdAgents, for example, has 120 in total and 100 in use, so 20 are left, while 104 were
// calculated. A licence that is not listed stays at "N/A" with nothing calculated.
constexpr Quantities counted[] = {
    {Licence::AcdAgents, 120, 100, 104},
    {Licence::AnalogueTelephones, 200, 35, 35},
    {Licence::AnalogueTelephonesTotal, 200, 35, 35},
    {Licence::DigitalTelephones, 300, 40, 40},
    {Licence::DigitalTelephonesTotal, 300, 40, 40},
    {Licence::ClassTelephones, 30, 0, 0},
    {Licence::WirelessTelephones, 10, 2, 2},
    {Licence::DectUsers, 10, 2, 2},
    {Licence::InternetTelephones, 50, 6, 6},
    {Licence::VqtIsdnTrunks, 8, 8, 30},
    {Licence::SipAccessPorts, 8, 0, 0},
    {Licence::Ast, 20, 5, 0},
    {Licence::TraditionalTelephones, 500, 75, 0},
};

/// Licences that grow with what the user allocates.
constexpr Licence::Position allocated[] = {Licence::AnalogueTelephonesTotal, Licence::DigitalTelephonesTotal,
    Licence::ClassTelephonesTotal, Licence::AcdAgents, Licence::Ast};

/// Takes the lines of the order file.
class OrderFile : public QObject {
    Q_OBJECT

public:
    // Scripts reach this object under the name fromPrjTs and can call the method because it is
    // invokable.
    Q_INVOKABLE void WriteLine(const QString &line) { lines += line; }

    QStringList lines;
};

}

/// The installed licence rules, run as the program runs them. What fails here is the table of rules or of limits.
class TestLicenceRules : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase();
    void cleanupTestCase();
    void sites_data();
    void sites();
    // The three tests share one table of 5 kinds of switch, 7 places and 2 printing choices: 70
    // rows each.
    void givenUpOnce_data() { sites_data(); }
    void givenUpOnce();
    void noLimitIsNoQuantity_data() { sites_data(); }
    void noLimitIsNoQuantity();

private:
    int placeOf(const clsISM *licence) const;
    void makeScripts();
    void load(const Site &site);
    void allocate(const QString &quantity);
    QStringList reported(ScriptHost &scripts, const QString &procedure);

    InstalledRules m_rules;
    PreparedAnswers m_noAnswers;
    // Owns the licences, in the order of Licence::Position. SharedData and m_inOrder hold plain
    // pointers into it, so the list must stay as it is while they are in use.
    QList<std::shared_ptr<clsISM>> m_licences = makeLicences({});
    QList<clsISM *> m_inOrder; ///< of the summary
    clsISMOutput m_output;
    ScriptHost m_reports;
    ScriptHost m_values;
    OrderFile m_order;
};

void TestLicenceRules::initTestCase()
{
    setDialogs(&m_noAnswers);
    for (const auto &licence : m_licences) {
        m_output.SharedData.colSystemISMs.append(licence.get());
        // A licence without a place in the summary gets no scripts and is left out of m_inOrder,
        // but it still takes up its position in the collection.
        if (licence->iIndexInSummary > 0)
            m_inOrder.append(licence.get());
    }
    std::sort(m_inOrder.begin(), m_inOrder.end(),
        [](const clsISM *a, const clsISM *b) { return a->iIndexInSummary < b->iIndexInSummary; });
    makeScripts();
}

void TestLicenceRules::cleanupTestCase()
{
    setDialogs(nullptr);
}

/// As scripts count it.
int TestLicenceRules::placeOf(const clsISM *licence) const
{
    // Scripts count from 1, so the first licence has place 1. A licence that is not in the
    // collection would give 0.
    return static_cast<int>(m_output.SharedData.colSystemISMs.indexOf(licence)) + 1;
}

/// The scripts do not depend on the site: one of each kind serves all of them.
void TestLicenceRules::makeScripts()
{
    // Needed just to write the second set of scripts. They run later on the data of m_output, so
    // both sets see the same switch and can be compared in sites().
    clsISMOutputCalcul values;
    values.SharedData.colSystemISMs = m_output.SharedData.colSystemISMs;
    m_rules.giveTo(values.SharedData);
    m_rules.giveTo(m_output.SharedData);
    for (const clsISM *licence : std::as_const(m_inOrder)) {
        const int place = placeOf(licence);
        // The rules of one licence are fetched and their aliases replaced before any script is
        // made from them, so the calls must keep this order for each licence.
        QVERIFY2(m_output.getISMOutput(licence->sName) && m_output.replaceAlias(), qPrintable(licence->sName));
        QVERIFY(values.getISMOutputCalcul(licence->sName) && values.replaceAlias());
        // A rule that is no valid script shows up here, and the message names the licence it
        // belongs to.
        try {
            m_reports.addCode(m_output.CreateScriptSummary(place));
            m_reports.addCode(m_output.CreateScriptforACDAST(place));
            m_reports.addCode(m_output.CreateScriptZVI(place));
            m_values.addCode(values.CreateScriptZVI(place));
        } catch (const Error &error) {
            QFAIL(qPrintable(licence->sName + u": "_s + error.description));
        }
    }
    // The names are the ones the scripts use. The hosts work on the live object, so what load()
    // changes later is seen by scripts that were added long before. m_values gets no order file.
    m_reports.addObject(u"fromPrjData"_s, &m_output.SharedData);
    m_reports.addObject(u"fromPrjTs"_s, &m_order);
    m_values.addObject(u"fromPrjData"_s, &m_output.SharedData);
}

void TestLicenceRules::sites_data()
{
    const std::pair<const char *, Site> kinds[] = {
        {"small older", {.size = 1, .model = 1, .release = 25.4, .target = u"25.40"_s, .limits = u"VELA2C"_s}},
        {"large older", {.size = 2, .model = 1, .release = 25.4, .target = u"27.00"_s, .limits = u"LARGE"_s}},
        {"small later", {.size = 1, .model = 2, .release = 27.5, .target = u"30.00"_s, .limits = u"BG3500TS"_s}},
        {"large later", {.size = 2, .model = 2, .release = 27.5, .target = u"30.00"_s, .limits = u"LARGE"_s}},
        {"early", {.size = 2, .model = 1, .release = 24, .target = u"25.40"_s, .limits = u"LARGE"_s}},
    };
    const std::pair<QString, QString> places[] = {{u"NA"_s, u"US"_s}, {u"NA"_s, u"Canada"_s}, {u"CALA"_s, u"Brazil"_s},
        {u"EUROPE"_s, u"France"_s}, {u"JAPAN"_s, u"Japan"_s}, {u"U.K. - JW"_s, u"U.K. - JW"_s},
        {u"ASIA-PAC."_s, u"Australia/NewZealand"_s}};
    QTest::addColumn<Site>("site");
    // The switch is taken by value, so the inner loops can fill in region, location and printing
    // without touching the table of kinds.
    for (auto [kind, site] : kinds)
        for (const auto &[region, location] : places)
            for (const bool printed : {true, false}) {
                site.region = region;
                site.location = location;
                site.printsLicences = printed;
                QTest::addRow("%s, %s%s", kind, qPrintable(location), printed ? "" : ", nothing printed") << site;
            }
}

void TestLicenceRules::load(const Site &site)
{
    clsSharedData &data = m_output.SharedData;
    data.Sys_Size = site.size;
    data.Sys_Model = site.model;
    data.Sys_Release = site.release;
    data.sRegion = site.region;
    data.sSiteLocation = site.location;
    data.i_VMailTotal = 8;
    data.rtfTabChar = u"\t"_s;
    // The question marks take the target release, the key of the limits and the name of the
    // licence.
    const QString defaultQuantity = u"SELECT DFLT_VALUE FROM ISM_DEFAULT "
                                    "WHERE TARGET_RELEASE = ? AND TARGET_SYSTEM_TYPE = ? AND ISM_NAME = ?"_s;
    // Clears every licence first, because the objects still carry the quantities, overwrites and
    // visibility of the previous row.
    for (const auto &licence : std::as_const(m_licences)) {
        licence->sTotal = licence->sUsed = licence->sLeft = u"N/A"_s;
        licence->sOverWrite.clear();
        licence->bVisibleInSummary = false;
        licence->lgCalculated = 0;
        // A licence without a row in the table gets the default 0.
        licence->lgDefault =
            m_rules.column(defaultQuantity, {site.target, site.limits, licence->sName}).value(0).toInt();
    }
    for (const auto &[position, total, used, calculated] : counted) {
        clsISM &licence = *m_licences[position];
        licence.lgCalculated = calculated;
        // A switch that prints nothing still has calculated quantities; total, used and left stay
        // at "N/A".
        if (site.printsLicences) {
            licence.sTotal = QString::number(total);
            licence.sUsed = QString::number(used);
            licence.sLeft = QString::number(total - used);
        }
    }
}

// Sets every allocation to the same text at once, both the TN and the slot fields, as well as
// those for agents and AST.
void TestLicenceRules::allocate(const QString &quantity)
{
    clsSharedData &data = m_output.SharedData;
    for (QString *allocation :
        {&data.sTNalloc_Analog, &data.sTNalloc_Digital, &data.sTNalloc_CLASS, &data.sSLOTalloc_Analog,
            &data.sSLOTalloc_Digital, &data.sSLOTalloc_CLASS, &data.sISMalloc_ACDAGENT, &data.sISMalloc_AST})
        *allocation = quantity;
}

/// What the licences report after their scripts of a kind have run, by place.
QStringList TestLicenceRules::reported(ScriptHost &scripts, const QString &procedure)
{
    for (clsISM *licence : std::as_const(m_inOrder)) {
        // Cleared before the run, so a procedure that sets nothing reports an empty text and not
        // the result of the procedure before it.
        licence->sReported.clear();
        try {
            scripts.run(licenceProcedure(procedure, licence->sName));
        } catch (const Error &error) {
            // The error takes the place of the quantity. It fails the check for a number and then
            // appears in the message of the test.
            licence->sReported = error.description;
        }
    }
    // The answer follows m_licences and not the order of running, so callers can index it with
    // Licence::Position.
    QStringList quantities;
    for (const auto &licence : std::as_const(m_licences))
        quantities += licence->sReported;
    return quantities;
}

void TestLicenceRules::sites()
{
    QFETCH(Site, site);
    load(site);

    // An order needs numbers, so what is not available must read as 0 here. The summary further
    // down may show "N/A" instead.
    m_output.SharedData.sNotAvailableValue = u"0"_s;
    allocate(u"0"_s);
    m_order.lines.clear();
    const QStringList ordered = reported(m_reports, u"ScriptZVI_"_s);
    for (const clsISM *licence : std::as_const(m_inOrder))
        QVERIFY2(isNumeric(licence->sReported) && toNumber(licence->sReported) >= 0,
            qPrintable(licence->sName + u" is ordered as "_s + licence->sReported));
    // Each licence of the summary writes exactly one line to the order file, even if its quantity
    // is 0.
    QCOMPARE(m_order.lines.size(), m_inOrder.size());
    // The second set of scripts must arrive at the same quantities without writing any lines.
    QCOMPARE(reported(m_values, u"ScriptZVI_"_s), ordered);

    allocate(u"16"_s);
    const QStringList extended = reported(m_reports, u"ScriptZVI_"_s);
    // The same 16 stands in several allocation fields, yet each of these licences may grow by 16
    // just once.
    for (const Licence::Position position : allocated)
        QCOMPARE(toNumber(extended[position]), toNumber(ordered[position]) + 16);

    m_output.SharedData.sNotAvailableValue = u"N/A"_s;
    reported(m_reports, u"ScriptSummary_"_s);
    // A licence may be shown as a number or as "N/A"; an empty report is accepted if the licence
    // is also hidden in the summary.
    for (const clsISM *licence : std::as_const(m_inOrder))
        QVERIFY2(isNumeric(licence->sReported) || licence->sReported == u"N/A"
                || (licence->sReported.isEmpty() && !licence->bVisibleInSummary),
            qPrintable(licence->sName + u" is shown as "_s + licence->sReported));

    const QStringList plain = reported(m_reports, u"ScriptforACDAST"_s);
    QVERIFY(isNumeric(plain[Licence::AcdAgents]));
    QVERIFY(isNumeric(plain[Licence::Ast]));

    // An overwritten quantity must win over whatever the rules work out, for every licence that
    // has scripts. The next load() clears it again.
    for (const auto &licence : std::as_const(m_licences))
        licence->sOverWrite = u"7"_s;
    QCOMPARE(reported(m_reports, u"ScriptZVI_"_s).count(u"7"_s), m_inOrder.size());
}

/// Who gives up five analogue telephones for six digital ones has one more.
void TestLicenceRules::givenUpOnce()
{
    QFETCH(Site, site);
    load(site);
    allocate(u"0"_s);
    const double before = toNumber(reported(m_reports, u"ScriptZVI_"_s)[Licence::TraditionalTelephonesTotal]);

    clsSharedData &data = m_output.SharedData;
    // The same change goes into the TN and the slot fields. Taken once it gives -5 + 6 = 1; taken
    // from both it would add 2.
    data.sTNalloc_Analog = data.sSLOTalloc_Analog = u"-5"_s;
    data.sTNalloc_Digital = data.sSLOTalloc_Digital = u"6"_s;
    QCOMPARE(toNumber(reported(m_reports, u"ScriptZVI_"_s)[Licence::TraditionalTelephonesTotal]), before + 1);
}

/// A switch prints 32767 for a licence without a limit. What it has in use is ordered.
void TestLicenceRules::noLimitIsNoQuantity()
{
    QFETCH(Site, site);
    load(site);
    allocate(u"0"_s);
    // Done after load(), which would otherwise put the usual totals back.
    for (const auto &licence : std::as_const(m_licences)) {
        licence->sTotal = u"32767"_s;
        licence->sUsed = u"13"_s;
    }
    for (const QString &procedure : {u"ScriptZVI_"_s, u"ScriptSummary_"_s, u"ScriptforACDAST"_s}) {
        const QStringList quantities = reported(m_reports, procedure);
        for (const clsISM *licence : std::as_const(m_inOrder)) {
            const QString told = licence->sReported + u'|' + licence->sLineOutput1 + u'|' + licence->sLineOutput2;
            // Searching for 3276 also finds sums close to the mark, such as 32767 + 2 = 32769. The
            // two output lines are searched along with the report.
            QVERIFY2(!told.contains(u"3276"), qPrintable(procedure + licence->sName + u": "_s + told));
        }
        if (procedure != u"ScriptforACDAST")
            QCOMPARE(quantities[Licence::SipAccessPorts], u"13"_s);
    }
}

QTEST_GUILESS_MAIN(TestLicenceRules)
#include "testlicencerules.moc"
