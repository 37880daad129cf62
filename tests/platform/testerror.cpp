/*
 * Covers the numbers and texts an Error carries, and the bounds check of checkedItem.
 */
#include "tests/platform/errorof.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestError : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void ownNumber_data();
    void ownNumber();
    void description();
    void checkedItemOutsideTheList();
};

void TestError::ownNumber_data()
{
    QTest::addColumn<qint32>("number");
    QTest::addColumn<qint32>("own");
    QTest::newRow("platform") << 91 << 2147221595;
    // ownNumber adds 2147221504 to the number: 91 + 2147221504 = 2147221595. Error::own goes the
    // opposite way, so 286 comes back unchanged.
    QTest::newRow("none") << 0 << 2147221504;
    QTest::newRow("own") << Error::own(286).number << 286;
}

void TestError::ownNumber()
{
    QFETCH(qint32, number);
    QTEST(Error(number).ownNumber(), "own");
}

void TestError::description()
{
    QCOMPARE(Error(Error::FileNotFound).description, u"File not found"_s);
    QCOMPARE(Error(Error::FileNotFound, u"No LOG file"_s).what(), "No LOG file");
    QCOMPARE(Error::own(286).description, QString());
}

void TestError::checkedItemOutsideTheList()
{
    QList<int> list{1, 2};
    // checkedItem returns a reference into the list, so the assignment changes the list itself.
    checkedItem(list, 1) = 5;
    QCOMPARE(list.last(), 5);
    // With two items, index 2 is just past the end.
    QCOMPARE(errorOf([&] { checkedItem(list, 2); }), Error::NoSuchItem);
    QCOMPARE(errorOf([&] { checkedItem(list, -1); }), Error::NoSuchItem);
}

QTEST_GUILESS_MAIN(TestError)
#include "testerror.moc"
