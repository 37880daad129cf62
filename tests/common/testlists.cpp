#include "app/common/lists.h"
#include "tests/platform/errorof.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestLists : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void records();
    void texts();
    void removal();
};

void TestLists::records()
{
    const auto after = [](const auto &sort) {
        QList<tKeyCount> records{{u"b"_s, 1}, {u"a"_s, 2}, {u"B"_s, 3}, {u"a"_s, 4}};
        sort(records);
        QString counts;
        for (const tKeyCount &record : records)
            counts += QString::number(record.iCount);
        return counts;
    };
    QCOMPARE(after([](auto &list) { SortKeyedRecords(list, Qt::AscendingOrder, Qt::CaseInsensitive); }), u"2413"_s);
    QCOMPARE(after([](auto &list) { SortKeyedRecords(list, Qt::AscendingOrder, Qt::CaseSensitive); }), u"3241"_s);
    QCOMPARE(after([](auto &list) { SortKeyedRecords(list, Qt::DescendingOrder, Qt::CaseInsensitive); }), u"1324"_s);
    QCOMPARE(
        after([](auto &list) { InsertionSortRecords(list, 1, 2, Qt::AscendingOrder, Qt::CaseSensitive); }), u"1324"_s);
}

void TestLists::texts()
{
    QStringList texts{u"10"_s, u"9"_s, u"100"_s};
    BubbleSortStrings(texts, true);
    QCOMPARE(texts.join(u' '), u"9 10 100"_s);
    BubbleSortStrings(texts, false);
    QCOMPARE(texts.join(u' '), u"10 100 9"_s);
}

void TestLists::removal()
{
    QList<int> numbers{5, 6, 7};
    RemoveArrayItem(numbers, 1);
    QCOMPARE(errorOf([&] { RemoveArrayItem(numbers, 2); }), Error::NoSuchItem);
    QCOMPARE(numbers, (QList{5, 7}));
}

QTEST_GUILESS_MAIN(TestLists)
#include "testlists.moc"
