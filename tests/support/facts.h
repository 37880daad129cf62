#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/loadstate.h"
#include "app/common/state/partcodes.h"
#include "app/common/state/usersettings.h"
#include "tests/support/members.h"

class PreparedAnswers;
class QJsonObject;

/// A file below tests/data.
QString testData(const QString &name);

/// The part codes that the program is delivered with.
PartCodes shippedPartCodes();

/// What the load of a sample capture must ask, warn of and find.
struct CaptureFacts {
    struct Reply {
        QString text; // a part of the question
        QString reply;
    };
    QList<Reply> answers;
    QStringList warnings;
    QList<Fact> facts; // in the order of the file

    /// Reads "NAME.facts.json" of the sample captures.
    static CaptureFacts of(const QString &capture);

    static CaptureFacts fromFile(const QString &path);

    /// Takes over the "answers" and "warnings" of such an object, if it has them, and each of its "facts".
    void except(const QJsonObject &exceptions);

    void prepare(PreparedAnswers &dialogs) const;

    /// To be set before the load; any, where the facts name none.
    QString siteLocation() const;
};

/// All that a load knows. Of two members with one name the site's comes first, then the load's.
struct LoadResult {
    LoadedSite site;
    LoadState load;
    UserSettings settings;

    QList<Fact> facts() const;

    /// Takes over the given facts; lists get as many items as these need.
    void fill(const QList<Fact> &facts);
};

/// A line for each expected fact that was not found: glbLoops[3].sLoopType: found "TERM", expected "TERD".
/// With members, only what belongs to them counts: "glbLoops", "glbISMs.sTotal" for all licences.
QStringList differences(const QList<Fact> &expected, const QList<Fact> &found, const QStringList &members = {});

/// The facts of a new capture that a sample has of its own: the same members and fields, in its order.
QList<Fact> factsLike(const QList<Fact> &sample, const QList<Fact> &found);

/// The facts as they stand in the file of a capture.
QByteArray factsText(const QList<Fact> &facts);
