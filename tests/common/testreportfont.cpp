#include "app/common/reportfont.h"
#include "platform/boxes/boxes.h"

#include <QPrinterInfo>
#include <QTest>

using namespace Qt::StringLiterals;

class TestReportFont : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void withoutPrinter();
};

void TestReportFont::withoutPrinter()
{
    if (!QPrinterInfo::availablePrinterNames().isEmpty())
        QSKIP("This machine has a printer");
    PreparedAnswers answers;
    answers.expect(u"To select a font, you must configured a printer first.\r"_s);
    setDialogs(&answers);
    tPrinterFont font;
    const bool chosen = ChooseReportFont(font);
    setDialogs(nullptr);
    QVERIFY(!chosen);
    QCOMPARE(answers.failures(), QStringList());
}

QTEST_MAIN(TestReportFont)
#include "testreportfont.moc"
