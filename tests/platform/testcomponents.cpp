/*
 * Checks that createComponent hands out an owning pointer to whatever the registered factory
 * builds and that letting go of it works even inside one of the component's own signals. Each test
 * starts with Question registered under Id. Cleanup takes the entry away and then delivers the
 * pending deletions, so no object or registration reaches the next test.
 */
#include "platform/components/components.h"
#include "tests/platform/errorof.h"

#include <QPointer>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

const auto Id = u"test.clsQuestion"_s;

class Question : public Component {
    Q_OBJECT
public:
    void press()
    {
        Q_EMIT answered();
        m_pressed = true; // the object must still be there when its host let go in the event
    }
    void closeWindow() override { Q_EMIT closed(); }

Q_SIGNALS:
    void answered();
    void closed();

private:
    bool m_pressed = false;
};

class Unrelated : public Component {
    Q_OBJECT
};

void deletePending()
{
    // No event loop runs inside a test, so deleteLater takes effect only when its events are sent
    // by hand.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

}

class TestComponents : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init()
    {
        registerComponent(Id, [] { return new Question; });
    }
    void cleanup()
    {
        unregisterComponent(Id);
        deletePending();
    }

    void hostLetsGoInsideTheEvent();
    void missingRegistration();
    void anotherClass();
};

void TestComponents::hostLetsGoInsideTheEvent()
{
    auto question = createComponent<Question>(Id);
    const QPointer<Question> object = question.get();
    bool heardClosing = false;
    int heardLater = 0;
    connect(object, &Question::answered, this, [&] { question.reset(); });
    connect(object, &Question::answered, this, [&] { ++heardLater; });
    connect(object, &Question::closed, this, [&] { heardClosing = true; });

    // The first handler drops the owner while press is still running, so the object has to outlive
    // the reset.
    object->press();

    QVERIFY(!question);
    QVERIFY(object);
    QVERIFY(!heardClosing);
    // The release also cuts off receivers of the signal that is still being delivered: the second
    // handler is not called.
    QCOMPARE(heardLater, 0);
    deletePending();
    QVERIFY(!object);
}

void TestComponents::missingRegistration()
{
    unregisterComponent(Id);
    QCOMPARE(errorOf([] { createComponent<Question>(Id); }), qint32(Error::CannotCreateObject));

    registerComponent(Id, [] { return new Question; });
    QVERIFY(createComponent<Question>(Id));
}

void TestComponents::anotherClass()
{
    QCOMPARE(errorOf([] { createComponent<Unrelated>(Id); }), qint32(Error::CannotCreateObject));
}

QTEST_GUILESS_MAIN(TestComponents)
#include "testcomponents.moc"
