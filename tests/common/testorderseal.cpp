#include "app/common/orderseal.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/platform/errorof.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestOrderSeal : public QObject {
    Q_OBJECT

private:
    QByteArray content() const
    {
        QFile file(m_order);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir m_folder;
    QString m_order = m_folder.filePath(u"site.zvi"_s);

private Q_SLOTS:
    void init();
    void cleanup() { setFolders({}, {}); }
    void sealedBytes();
    void unusableKey_data();
    void unusableKey();
};

void TestOrderSeal::init()
{
    setFolders(m_folder.path(), m_folder.path());
    QFile file(m_order);
    QVERIFY(file.open(QIODevice::WriteOnly));
    QCOMPARE(file.write("abc\r\n"), 5);
}

/// Sum 317, key 5. Only the byte-order mark and the last line end can be read.
void TestOrderSeal::sealedBytes()
{
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"OrderFileKey"_s, u"5"_s);
    sealOrderFile(m_order);
    QCOMPARE(content().toHex(' '), "ff fe 64 00 67 00 66 00 08 00 0f 00 36 00 34 00 32 00 08 00 0f 00 0d 00 0a 00");
}

void TestOrderSeal::unusableKey_data()
{
    QTest::addColumn<QString>("key");
    for (const auto key : {"", "0", "256", "key"})
        QTest::addRow("'%s'", key) << key;
}

void TestOrderSeal::unusableKey()
{
    QFETCH(QString, key);
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"OrderFileKey"_s, key);
    QCOMPARE(errorOf([&] { sealOrderFile(m_order); }), Error::InvalidArgument);
    QCOMPARE(content(), "abc\r\n");
}

QTEST_GUILESS_MAIN(TestOrderSeal)
#include "testorderseal.moc"
