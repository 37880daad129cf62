#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/refdata/ipcardusage.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"
#include "tests/support/preparedanswers.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Takes the question and ticks one of its lines.
class TickingUser : public PreparedAnswers {
public:
    // Keeps the question for later checks and answers with count lines beginning at index ticked,
    // so a test picks its lines by position and not by text.
    std::optional<QStringList> choose(const Choice &question) override
    {
        choice = question;
        return question.lines.mid(ticked, count);
    }

    Choice choice;
    int ticked = 0;
    int count = 1;
};

class TestIpCardUsage : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup() { setDialogs(nullptr); }
    void smallSystem();
    void largeSystem();
    void nothingToAsk();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
    // Put together from m_codes, so it has to stay below it.
    QString m_ipCard = m_codes.IpLineCardCode + u'B';
    TickingUser m_user;
    LoadedSite m_site;
};

void TestIpCardUsage::init()
{
    setDialogs(&m_user);
    m_site = {};
    m_site.glbISMs = makeLicences(m_codes);
}

void TestIpCardUsage::smallSystem()
{
    m_site.glbSysSize = Small;
    // The slot numbers run through all cabinets, ten to each: 7 and 10 lie in the main one, 11 is
    // slot 1 of Cabinet #1, 20 is slot 10 of the same, and 50 is slot 10 of Cabinet #4. Index 0 is
    // not used, hence 51 entries.
    m_site.glbCabinetSlots = QList<tCabinetSlot>(51);
    for (const int slot : {7, 10, 20, 50})
        m_site.glbCabinetSlots[slot] = {.sSlotKind = u"IPE"_s, .sCardCode = m_ipCard};
    m_site.glbCabinetSlots[11] = {.sSlotKind = u"IPE"_s, .sCardCode = m_codes.IsdnTrunkCardCode};
    // Without a slot kind the card is neither offered nor counted, so the question speaks of 4
    // cards and not 5.
    m_site.glbCabinetSlots[12].sCardCode = m_ipCard; // in no cabinet
    m_user.ticked = 3;
    m_user.count = 2;
    AskIpCardUsage(m_data.paths, m_codes, m_site);

    QCOMPARE(m_user.choice.lines,
        (QStringList{m_ipCard + u"      slot 7 of the main Cabinet"_s,
            m_ipCard + u"      slot 10 of the main Cabinet"_s,
            m_codes.IsdnTrunkCardCode.left(6) + u"        slot 1 of Cabinet #1"_s,
            m_ipCard + u"      slot 10 of Cabinet #1"_s, m_ipCard + u"      slot 10 of Cabinet #4"_s}));
    // The card that is a trunk card already is shown for information, but its line is locked.
    QCOMPARE(m_user.choice.locked, QList{2});
    QVERIFY(
        m_user.choice.notes[0].startsWith(u"Zarvello has detected 4 "_s + m_codes.IpLineCardCode + u"x card(s), "_s));

    QCOMPARE(m_site.glbCabinetSlots[10].sCardCode, m_ipCard);
    QCOMPARE(m_site.glbCabinetSlots[20].sCardCode, m_codes.IsdnTrunkCardCode);
    QCOMPARE(m_site.glbCabinetSlots[50].sCardCode, m_codes.IsdnTrunkCardCode);
    // Each exchanged card gets a log entry of its own, while a single error text lists both
    // places.
    QCOMPARE(m_site.glbQuestionLog.size(), 2);
    QCOMPARE(m_site.glbErrors.size(), 1);
    QVERIFY(m_site.glbErrors[0].endsWith(u"\rslot 10 of Cabinet #1\rslot 10 of Cabinet #4"));
}

/// Both shelves of a superloop have an IP-line card in the same slot: only the ticked one changes.
void TestIpCardUsage::largeSystem()
{
    m_site.glbSysSize = Large;
    m_site.glbSysModel = Z1;
    // Modules 1 and 2 are the two shelves of superloop 8 and appear as 0 and 1. Module 3 names the
    // same superloop but is neither of them, so its line has a dash.
    m_site.glbSuperloops = {{.iSuperloop = 8, .sModule0 = u"1"_s, .sModule1 = u"2"_s}};
    m_site.glbShelves = QList<tShelf>(4);
    for (int module = 1; module < 4; ++module) {
        m_site.glbShelves[module].sSegSuperloop3 = u"008"_s;
        m_site.glbShelves[module].aSlots[12].sCard = m_ipCard;
    }
    m_user.ticked = 1;
    m_user.count = 1;
    AskIpCardUsage(m_data.paths, m_codes, m_site);

    QCOMPARE(m_user.choice.lines,
        (QStringList{m_ipCard + u"      008 0 12"_s, m_ipCard + u"      008 1 12"_s, m_ipCard + u"      008 - 12"_s}));
    QCOMPARE(m_site.glbShelves[1].aSlots[12].sCard, m_ipCard);
    QCOMPARE(m_site.glbShelves[2].aSlots[12].sCard, m_codes.IsdnTrunkCardCode);
    QVERIFY(m_site.glbQuestionLog[0].contains(u"x card in 008 1 12 has been replaced by "));
}

void TestIpCardUsage::nothingToAsk()
{
    m_site.glbSysSize = Small;
    m_site.glbCabinetSlots = {{.sSlotKind = u"IPE"_s, .sCardCode = m_codes.IsdnTrunkCardCode}};
    // The user object outlives the single test, so a question left from an earlier one has to be
    // removed before an empty window can prove that none was asked.
    m_user.choice = {};
    AskIpCardUsage(m_data.paths, m_codes, m_site);
    QCOMPARE(m_user.choice.window, QString());
    QCOMPARE(m_user.failures(), QStringList());
}

QTEST_MAIN(TestIpCardUsage)
#include "testipcardusage.moc"
