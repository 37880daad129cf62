#pragma once

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/clslayout.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"
#include "tests/support/survey.h"

/// A loaded site without any equipment, for a test to add what it is about.
class MadeUpSite {
public:
    struct System {
        int model;
        int size;
        const char *generic;
        const char *type;
    };
    static constexpr System WithCoreModules{Z1, Large, "27", "Z1 - 8"};
    static constexpr System WithCoreNet{Z1, Large, "12", "Z1 - 7"};
    static constexpr System WithoutNetworkModules{Z1, Large, "13", "Z1 - 5"};
    static constexpr System SmallOlder{Z1, Small, "14", "Vela 2"};
    static constexpr System LargeLater{QN, Large, "41", "QN 6000E"};
    static constexpr System SmallLater{QN, Small, "42", "QN 6000S"};
    static constexpr System SmallLaterWithCore{QN, Small, "43", "QN 6000S"};

    explicit MadeUpSite(const System &system)
    {
        registerLayoutLibrary();
        program.codes = shippedPartCodes();
        program.paths = m_data.paths;
        program.paths.glbLayoutDbPath = defaultSurveyPath();
        program.state.glbVersion = QStringLiteral("8.0.123");
        pointAtSurvey(layout, program.paths);

        site.glbSysModel = system.model;
        site.glbSysSize = system.size;
        site.glbSysGeneric = QLatin1StringView(system.generic);
        site.glbSysType = QLatin1StringView(system.type);
        site.glbISMs = makeLicences(program.codes);
        site.glbLoopMap.fill(QStringLiteral("NOSHELF"), 256);
        site.glbShelves.resize(1);
        site.glbCabinetSlots.resize(51);
    }

    ~MadeUpSite() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }
    Q_DISABLE_COPY_MOVE(MadeUpSite)

    bool build() { return createSiteSurvey(program); }

    /// The rows of a query on the survey, as "1|2, 3|4".
    QString rows(const char *sql) const
    {
        return surveyRows(layout.DBFileName(), QLatin1StringView(sql)).join(QLatin1StringView(", "));
    }

    /// From now on the site has a main database of its own, which the statement has changed.
    void changeReferenceData(const char *sql)
    {
        const QString copy = workFile(QStringLiteral("main.mdb"));
        QFile::copy(std::exchange(program.paths.glbMainDbPath, copy), copy);
        referenceDatabase(copy).runScript(QLatin1StringView(sql));
    }

    /// Network modules, by 2 * group + side, whose loops all have one use.
    void addNetworkModules(std::initializer_list<int> numbers, const char *use = "SPARE")
    {
        for (const int number : numbers)
            std::fill_n(site.glbLoopMap.begin() + 16 * number, 16, QLatin1StringView(use));
    }

    /// The next IPE module, with these cards in its first slots and no other slots.
    tShelf &addShelf(const QStringList &cards = {})
    {
        tShelf &shelf = site.glbShelves.emplace_back();
        shelf.bInCalculation = true;
        for (int slot = 0; slot < 16; ++slot)
            shelf.aSlots[slot].sCard = cards.value(slot, QStringLiteral("NOSLOT"));
        return shelf;
    }

    clsIPNetworkComponent &addComponent()
    {
        return *site.glbIpComponents.emplace_back(std::make_shared<clsIPNetworkComponent>());
    }

    Answers answers;
    Program program;
    LoadedSite &site = program.site;
    clsLayout layout;

private:
    InstalledData m_data;
};
