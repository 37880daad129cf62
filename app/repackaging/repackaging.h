#pragma once

#include "app/common/state/outputsource.h"
#include "app/repackaging/allocation.h"

/// A loaded site on its way to an order: what is worked out for it, and what the user chooses.
class Repackaging {
public:
    explicit Repackaging(Program &program);
    Q_DISABLE_COPY_MOVE(Repackaging)

    /// Repackages the site's features, tells of those that are dropped, and calculates the licences. False: as below.
    bool open();

    /// False: they cannot be calculated, which the user has been told.
    bool calculateLicences();

    /// One of desiredLevels(), by its place.
    void chooseLevel(int place);

    /// As those of Allocation; the choices follow.
    QString edit(Wired::Box box, const QString &typed);
    bool leave(Wired::Box box);

    const Allocation &allocation() const { return m_allocation; }

    RepackChoices choices;
    const OutputSource source;

private:
    void repackageFeatures();

    Program &m_program;
    Allocation m_allocation;
};
