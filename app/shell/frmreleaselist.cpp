#include "app/shell/frmreleaselist.h"

#include "app/refdata/releases.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

frmReleaseList::frmReleaseList(const DataPaths &paths, const ProgramState &program, SiteIdentity &site, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::FramelessWindowHint)
    , m_site(site)
{
    setupUi(this);
    lbInfo1->setText(u"Zarvello %1\n"
                     "However, no packaging description of this Release is available on this PC\n"
                     "Please, select a valid Release in the following list "_s.arg(program.glbVersion));
    QStringList releases = FillReleaseList(paths);
    releases.removeAll({});
    releases.sort(Qt::CaseInsensitive);
    cbRelease->addItems(releases);
    selectReleaseBefore(site.glbRelease);

    setDefaultButton(cmd_ok);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    connect(cmd_ok, &QPushButton::clicked, this, &frmReleaseList::accept);
}

/// The last release before this one, if there are later ones, too.
void frmReleaseList::selectReleaseBefore(const QString &release)
{
    const auto value = [](const QString &text) { return leadingNumber(text.left(5)); };
    int later = 0;
    while (later < cbRelease->count() && value(cbRelease->itemText(later)) <= value(release))
        ++later;
    cbRelease->setCurrentIndex(later < cbRelease->count() ? later - 1 : -1);
}

void frmReleaseList::accept()
{
    const QString release = cbRelease->currentText();
    if (release.isEmpty())
        return;
    m_site.glbRelease = m_site.glbReleaseDisplay = release;
    m_site.glbReleaseMajor = release.left(2);
    m_site.glbReleaseIssue = release.mid(release.indexOf(u'.') + 1);
    unload();
}
