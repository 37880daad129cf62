/*
 * Loads a copy of a sample capture with the user and the answers of its session, then opens the
 * repackaging, and ends the test program if either step fails.
 */
#include "tests/repackaging/openedsample.h"

#include "tests/support/preparedanswers.h"

using namespace Qt::StringLiterals;

namespace {

/// The opening asks nothing; it only tells.
struct Reader : Dialogs {
    Answer ask(const Box &) override { return Answer::Ok; }
};

}

OpenedSample::OpenedSample(const QString &capture, const std::function<void(Program &)> &change)
    : WindowlessProgram(CaptureFacts::of(capture).siteLocation())
    , session(Session::of(capture))
{
    // Loading works on a copy, so that its errors file lands in the temporary folder and not
    // beside the sample.
    const QString copy = m_folder.filePath(capture + u".log"_s);
    QFile::copy(testData(u"logs/%1.log"_s.arg(capture)), copy);
    program.settings.glbUser = session.user;

    PreparedAnswers answers;
    CaptureFacts::of(capture).prepare(answers);
    setDialogs(&answers);
    if (!load(copy))
        qFatal("%s does not load: %s", qPrintable(capture), qPrintable(answers.failures().join(u'\n')));
    if (change)
        change(program);

    Reader reader;
    setDialogs(&reader);
    if (!repackaging.open())
        qFatal("The licences of %s cannot be calculated", qPrintable(capture));
    // Both answering objects are local, so neither may stay registered.
    setDialogs(nullptr);
    program.paths.glbLayoutDbPath = workFile(u"ZVFiles/ZVLayout80.mdb"_s);
}
