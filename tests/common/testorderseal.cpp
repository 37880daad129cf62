/*
 * Checks how an order file is sealed: its text gets a checksum, is combined with a key by XOR and
 * is written back as UTF-16. The key comes from the settings, so init() points the folders to a
 * temporary directory before each test and cleanup() takes that back.
 */
#include "app/common/orderseal.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/platform/errorof.h"
#include "tests/support/fixturefile.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestOrderSeal : public QObject {
    Q_OBJECT

private:
    QTemporaryDir m_settings;

private Q_SLOTS:
    void init() { setFolders(m_settings.path(), m_settings.path()); }
    void cleanup() { setFolders({}, {}); }
    void sealedBytes();
    void unusableKey_data();
    void unusableKey();
    void lineByLine();
};

/// Sum 317, key 5. Only the byte-order mark and the last line end can be read.
void TestOrderSeal::sealedBytes()
{
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"OrderFileKey"_s, u"5"_s);
    const FixtureFile order("abc\r\n");
    sealOrderFile(order.path());
    // The sum includes the line end: 97 + 98 + 99 + 13 + 10. With key 5, "a" (61) becomes 64, and
    // the "3" of the sum (33) becomes 36.
    QCOMPARE(
        order.content().toHex(' '), "ff fe 64 00 67 00 66 00 08 00 0f 00 36 00 34 00 32 00 08 00 0f 00 0d 00 0a 00");
}

void TestOrderSeal::unusableKey_data()
{
    QTest::addColumn<QString>("key");
    // A key of 0 would change nothing under XOR, and 256 does not fit into a byte.
    for (const auto key : {"", "0", "256", "key"})
        QTest::addRow("'%s'", key) << key;
}

void TestOrderSeal::unusableKey()
{
    QFETCH(QString, key);
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"OrderFileKey"_s, key);
    const FixtureFile order("abc\r\n");
    QCOMPARE(errorOf([&] { sealOrderFile(order.path()); }), Error::InvalidArgument);
    // The key has to be checked before anything is written, so the order survives the failure.
    QCOMPARE(order.content(), "abc\r\n");
}

void TestOrderSeal::lineByLine()
{
    const FixtureFile file("a\r\nb\r\n");
    // With false, the line ends stay readable and no sum is added.
    XorFile(file.path(), 5, false);
    QCOMPARE(file.content().toHex(' '), "ff fe 64 00 0d 00 0a 00 67 00 0d 00 0a 00");
}

QTEST_GUILESS_MAIN(TestOrderSeal)
#include "testorderseal.moc"
