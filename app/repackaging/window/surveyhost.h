#pragma once

#include "app/common/state/program.h"
#include "app/sitesurvey/wiredfor.h"
#include "BFLAYOUT/clslayout.h"

/// The site survey of the repackaging window: has it built, keeps its layout object and answers that object's events.
class SurveyHost : public QObject {
    Q_OBJECT
public:
    explicit SurveyHost(Program &program);
    ~SurveyHost() override;

    /// False: there is no survey of this site, and the user has been told.
    bool build();

    /// Small systems of the older family have no bay-face view.
    bool hasWindow() const;
    bool isOpen() const;

    /// Opens the bay-face window, or brings it to the front. Tells the user of a failure.
    void show();

    /// Leaves the survey alone if it has these numbers. Throws when it cannot be written.
    void placeCards(int analogueSlots, int digitalSlots);

    /// Tries again if that has failed, since orders and reports must not lack these cards. Throws likewise.
    void placeMissingCards();

    /// Whether the survey has other numbers of these cards, or cannot be read.
    bool lacksCards() const;

    /// Sentences on what an order or a report would tell of another system, or of other cards than those above or in
    /// the bay-face window. The user may have opened any survey there.
    QStringList differences() const;

    /// Closes the bay-face window and the survey's file.
    void release();

Q_SIGNALS:
    /// The user goes on in the bay-face window.
    void entered();

    /// The survey was saved in the bay-face window, or has got missing cards.
    void changed();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    clsLayout &layout();
    WiredForCards cardsInSurvey() const;
    bool isOfSite(const QString &systemId) const;

    Program &m_program;
    ComponentPtr<clsLayout> mLayout;
    QStringList m_identifiers; ///< of the site when its survey was built, which keeps them
    WiredForCards m_cards;
    bool m_cardsMissing = false; ///< from the survey
};
