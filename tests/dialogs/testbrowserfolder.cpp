#include "folderbrowser/zvbrowserfolder.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "tests/platform/errorof.h"

#include <QApplication>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

class FolderBox : public Dialogs {
public:
    QString folder(const FileChoice &choice) override
    {
        asked = choice;
        hostWasBlocked = QApplication::activeModalWidget();
        if (fails)
            throw Error(Error::PermissionDenied);
        return u"/srv/orders"_s;
    }

    FileChoice asked;
    bool hostWasBlocked = false;
    bool fails = false;
};

}

class TestBrowserFolder : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void blocksItsWindowWhileOpen();
};

void TestBrowserFolder::blocksItsWindowWhileOpen()
{
    FolderBox box;
    setDialogs(&box);
    QWidget host;
    zvBrowserFolder browser(&host);
    host.show();
    QVERIFY(!browser.isVisible());

    QCOMPARE(browser.BrowseFolder(&host, u"Select a folder"_s, u"/srv"_s), u"/srv/orders"_s);
    QCOMPARE(box.asked.title, u"Select a folder"_s);
    QCOMPARE(box.asked.folder, u"/srv"_s);
    QVERIFY(box.hostWasBlocked);
    QVERIFY(!QApplication::activeModalWidget());

    box.fails = true;
    QCOMPARE(errorOf([&] { browser.BrowseFolder(&host, {}, {}); }), Error::PermissionDenied);
    QVERIFY(!QApplication::activeModalWidget());
    setDialogs(nullptr);
}

QTEST_MAIN(TestBrowserFolder)
#include "testbrowserfolder.moc"
