/*
 * Checks which site identifiers are accepted, depending on model, size, region and generic. The
 * table covers one model with the size passed as an argument; laterFamily() covers another, where
 * the size stored in the site decides. Both go through IsValidSiteId, and a failing table entry is
 * reported by its identifier.
 */
#include "app/common/siteid.h"
#include "app/common/state/codes.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestSiteId : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void accepted_data();
    void accepted();
    void laterFamily();
};

void TestSiteId::accepted_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QStringList>("valid");
    QTest::addColumn<QStringList>("invalid");

    // Six characters are wanted here. A blank may stand in front, but not behind, and letters are
    // refused.
    QTest::newRow("small, Europe") << u"EUROPE"_s << int(Small) << u"20"_s << QStringList{u"123456"_s, u" 12345"_s}
                                   << QStringList{u"1234567"_s, u"12345678"_s, u"ABCDEF"_s, u"123456 "_s};
    // The same region and size with generic 21 want eight digits instead of six.
    QTest::newRow("small, generic 21") << u"U.K. - JW"_s << int(Small) << u"21"_s << QStringList{u"12345678"_s}
                                       << QStringList{u"123456"_s, u"1234567"_s, u"1234567A"_s};
    // Large sites may use letters, and the length may run from 6 to 9.
    QTest::newRow("large, Europe") << u"EUROPE"_s << int(Large) << u"21"_s << QStringList{u"ABCDEF"_s, u"123456789"_s}
                                   << QStringList{u"12345"_s, u"1234567890"_s};
    // The upper limit is 8 here, one less than for Europe.
    QTest::newRow("Asia") << u"ASIA-PAC."_s << int(Large) << u"20"_s << QStringList{u"ABCDEF"_s, u"12345678"_s}
                          << QStringList{u"12345"_s, u"123456789"_s};
    QTest::newRow("small, America") << u"CALA"_s << int(Small) << u"20"_s << QStringList{u"123456"_s, u"ABCDEFGH"_s}
                                    << QStringList{u"12345"_s, u"123456789"_s};
    // Six characters exactly, while small sites of this region may have up to eight.
    QTest::newRow("large, America") << u"NA"_s << int(Large) << u"20"_s << QStringList{u"123456"_s}
                                    << QStringList{u"12345"_s, u"1234567"_s};
    // "Europe" in mixed case is not the region "EUROPE", so the general rule applies: 3 to 8
    // characters.
    QTest::newRow("elsewhere") << u"Europe"_s << int(Small) << u"20"_s << QStringList{u"ABC"_s, u"12345678"_s}
                               << QStringList{u""_s, u"12"_s, u"123456789"_s};
}

void TestSiteId::accepted()
{
    QFETCH(QString, region);
    QFETCH(int, size);
    QFETCH(QString, generic);
    QFETCH(QStringList, valid);
    QFETCH(QStringList, invalid);
    SiteIdentity site;
    site.glbSysModel = Z1;
    site.glbSysGeneric = generic;
    for (const QString &identifier : valid)
        QVERIFY2(IsValidSiteId(identifier, size, region, site), qPrintable(identifier));
    for (const QString &identifier : invalid)
        QVERIFY2(!IsValidSiteId(identifier, size, region, site), qPrintable(identifier));
}

/// The size that the site was loaded with counts, not the one that is asked for.
void TestSiteId::laterFamily()
{
    SiteIdentity site;
    site.glbSysModel = QN;
    site.glbSysSize = Large;
    // Small is passed throughout, so a different outcome below can come only from glbSysSize.
    const auto isValid = [&](const QString &identifier) { return IsValidSiteId(identifier, Small, u"EUROPE"_s, site); };
    // A large site needs nine digits beginning with 3: a leading 2 or a missing digit is refused.
    QVERIFY(isValid(u"312345678"_s));
    QVERIFY(!isValid(u"212345678"_s));
    QVERIFY(!isValid(u"31234567"_s));
    site.glbSysSize = Small;
    // A small site takes eight digits, here with a leading 2, and no letter.
    QVERIFY(isValid(u"21234567"_s));
    QVERIFY(!isValid(u"2123456A"_s));
    // With no size known from loading, six digits pass again, as for the small European site in
    // the table.
    site.glbSysSize = UnknownSize;
    QVERIFY(isValid(u"123456"_s));
}

QTEST_GUILESS_MAIN(TestSiteId)
#include "testsiteid.moc"
