#pragma once

#include "app/common/state/datapaths.h"
#include "platform/windows/windows.h"
#include "ui_frmcreaterls.h"

/// Maintains the package lists of the releases: makes a release from another one, imports all of them from text files,
/// or puts the default copy back.
class frmCreateRls : public FormWindow, private Ui::frmCreateRls {
public:
    /// With ownPackaging the site packages all releases itself, else only those up to 23.
    frmCreateRls(const DataPaths &paths, bool ownPackaging, QWidget *owner = nullptr);

    void opened() override { fillReleases(); }

private:
    void fillReleases();
    void createRelease();
    void copyRelease(const QString &newRelease, const QString &fromRelease);
    void backUpReleases();
    void importReleases();
    bool mayReplaceReleases(const QStringList &files = {});
    bool rebuild(const std::function<void()> &work);
    bool succeeds(const std::function<void()> &work);

    const DataPaths m_paths;
    const bool m_ownPackaging;
};
