#include "app/common/reportfont.h"
#include "tests/support/answers.h"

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
    Answers answers;
    answers.expect(u"To select a font, you must configured a printer first.\r"_s);
    tPrinterFont font;
    const bool chosen = ChooseReportFont(font);
    QVERIFY(!chosen);
}

QTEST_MAIN(TestReportFont)
#include "testreportfont.moc"
