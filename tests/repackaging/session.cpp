/*
 * Reads a recorded user session from JSON and can replay its choices on a Repackaging that has no
 * window. fromFile turns each object under "steps" into a Step through stepOf, and textsOf makes
 * the maps from control names to texts. playWithoutWindow walks the steps in their recorded order,
 * finds the box of a typed step with boxNamed, and calls back when leaving that box reports a
 * change.
 */
#include "tests/repackaging/session.h"

#include "app/repackaging/servicelevels.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {

QMap<QString, QString> textsOf(const QJsonObject &controls)
{
    QMap<QString, QString> texts;
    for (const QString &name : controls.keys())
        texts[name] = controls[name].toString();
    return texts;
}

Session::Step stepOf(const QJsonObject &step)
{
    const QString control = step["control"_L1].toString();
    // The key that is present decides the kind, tried in this order. A step with none of the three
    // keys is a press of its control.
    if (step.contains("choose"_L1))
        return {Session::Step::Choose, control, step["choose"_L1].toString()};
    if (step.contains("type"_L1))
        return {Session::Step::Type, control, step["type"_L1].toString()};
    if (!step.contains("features"_L1))
        return {Session::Step::Press, control};
    QList<int> numbers;
    for (const QJsonValue number : step["features"_L1].toArray())
        numbers.append(number.toInt());
    return {.kind = Session::Step::Features, .features = numbers};
}

Wired::Box boxNamed(const QString &control)
{
    // Must stand in the order of Wired::boxes, because the position found here is the index there.
    // A name outside this list gives -1, which at() does not accept.
    static const QStringList names = {u"txtAnalogueAllocated"_s, u"txtDigitalAllocated"_s, u"txtCLASSAllocated"_s,
        u"txtSplitForCLASS"_s, u"txtSplitForAnalog"_s, u"txtAcdAgentAllocated"_s, u"txtASTAllocated"_s};
    return Wired::boxes.at(names.indexOf(control));
}

}

Session Session::of(const QString &capture)
{
    return fromFile(testData(u"logs/%1.outputs/session.json"_s.arg(capture)));
}

Session Session::fromFile(const QString &path)
{
    Session session;
    session.answers = CaptureFacts::fromFile(path).answers; // ends the program for a file that cannot be read

    QFile file(path);
    file.open(QIODevice::ReadOnly);
    const QJsonObject content = QJsonDocument::fromJson(file.readAll()).object();
    const QMap<QString, QString> user = textsOf(content["user"_L1].toObject());
    session.user = {user[u"name"_s], user[u"company"_s], user[u"email"_s]};
    session.opened = textsOf(content["opened"_L1].toObject());
    session.changed = textsOf(content["changed"_L1].toObject());
    for (const QJsonValue step : content["steps"_L1].toArray())
        session.steps.append(stepOf(step.toObject()));
    return session;
}

void Session::playWithoutWindow(Repackaging &repackaging, const std::function<void(Wired::Box)> &onChange) const
{
    for (const Step &step : steps) {
        if (step.kind == Step::Choose) {
            repackaging.chooseLevel(int(desiredLevels(repackaging.source.site).indexOf(step.text)));
        } else if (step.kind == Step::Type) {
            const Wired::Box box = boxNamed(step.control);
            repackaging.edit(box, step.text);
            // The box is left whether or not there is a callback; an empty function is allowed and
            // just not called.
            if (repackaging.leave(box) && onChange)
                onChange(box);
        } else if (step.kind == Step::Features) {
            // Works both ways: a detected feature that the step does not list loses its tick.
            for (clsSwFeature &feature : repackaging.choices.colOptionalDetected)
                feature.Desired = step.features.contains(feature.Number);
        } else if (step.control == u"chkViewRawData") {
            repackaging.choices.chkViewRawData = true;
        }
    }
}
