#pragma once

#include "app/common/state/program.h"
#include "BFLAYOUT/clslayout.h"
#include "platform/database/database.h"

/// Takes the rows of a new survey. A row that is refused is named among the warnings, and the work goes on.
class SurveyWriter {
public:
    SurveyWriter(clsLayout &layout, QStringList &warnings);

    void insert(const QString &table, const QStringList &items);

    /// The user is told when the survey is done.
    void warn(const QString &text);

    clsLayout &layout() const { return m_layout; }

private:
    clsLayout &m_layout;
    QStringList &m_warnings;
};

using SurveyRows = std::function<void(SurveyWriter &)>;

/// The kinds of modules whose engineering codes a builder needs.
using ModuleKinds = std::initializer_list<QString tModuleTypeCodes::*>;

/// The frame of the builders: reads the codes of these kinds into glbModuleTypes, makes the file anew and writes the
/// rows in one transaction. After a failure there is no survey at all.
/// False: it has failed, and the user has been told.
bool buildSurvey(Program &program, ModuleKinds kinds, const SurveyRows &writeRows);

/// The same without codes, messages and a second try for the layout object.
void buildSurveySilently(Program &program, const SurveyRows &writeRows);

/// The file of a layout object, for reading and for a transaction around its records.
Database surveyDatabase(const clsLayout &objLayout);

/// Card texts are cut to this.
inline constexpr int CardTextWidth = 12;
