/*
 * Checks that the font dialog gives back a name without decoration or replacement, and that it
 * asks for a printer when there is none. The dialog is modal, so the test queues its choice first
 * and lets the dialog's own event loop carry it out.
 */
#include "app/common/reportfont.h"
#include "tests/support/answers.h"
#include "tests/support/printservice.h"

#include <QDialog>
#include <QFontComboBox>
#include <QPrinterInfo>
#include <QTest>
#include <QTimer>

using namespace Qt::StringLiterals;

class TestReportFont : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void nameThatOtherProgramsKnow();
    void withoutPrinter();
};

/// "Courier" is missing here, and two makers have a font of one name.
void TestReportFont::nameThatOtherProgramsKnow()
{
    const PrintService service;
    const auto fontAfter = [](const std::function<void(QFontComboBox &)> &choose) {
        // ChooseReportFont does not return before the dialog is closed, so this must be queued
        // ahead of the call. That also keeps the captured reference valid.
        QTimer::singleShot(0, qApp, [&choose] {
            auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            choose(*box->findChild<QFontComboBox *>());
            box->accept();
        });
        tPrinterFont font{.sFontName = u"Courier"_s, .bFontBold = true, .bFontItalic = true, .iFontSize = 11};
        return ChooseReportFont(font) ? fontOf(font) : QFont();
    };
    // Accepted without a choice, the dialog must keep "Courier" and not the font that Qt shows in
    // its place.
    QCOMPARE(fontAfter([](QFontComboBox &) {}), QFont(u"Courier"_s, 11, QFont::Bold, true));
    const auto chooseMono = [](QFontComboBox &fonts) {
        // Qt adds the maker in brackets when a name is not unique; the result must come without
        // them.
        fonts.addItem(u"DejaVu Sans Mono [PfEd]"_s);
        fonts.setCurrentIndex(fonts.count() - 1);
    };
    QCOMPARE(fontAfter(chooseMono), QFont(u"DejaVu Sans Mono"_s, 11, QFont::Bold, true));
}

void TestReportFont::withoutPrinter()
{
    // The message depends on the machine, so the test makes sense only without printers.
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
