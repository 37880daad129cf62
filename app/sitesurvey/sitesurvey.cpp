/*
 * Chooses the survey builder by model and size, and tells a layout object which file, default name
 * and password to use.
 */
#include "app/sitesurvey/sitesurvey.h"

#include "app/common/state/codes.h"
#include "BFLAYOUT/clslayout.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"

using namespace Qt::StringLiterals;

bool createSiteSurvey(Program &program)
{
    const auto is = [&site = program.site](
                        int model, int size) { return site.glbSysModel == model && site.glbSysSize == size; };
    if (is(Z1, Large))
        return createLayoutDBLargeZ1(program);
    if (is(QN, Large))
        return createLayoutDBLargeQN(program);
    if (is(QN, Small))
        return createLayoutDBSmallQN(program);
    if (is(Z1, Small))
        createLayoutDBSmallZ1(program);
    // Small Z1 systems end here whatever became of their survey. So does a model and size that no
    // branch names: nothing is built, yet the answer is true.
    return true;
}

void pointAtSurvey(clsLayout &objLayout, const DataPaths &paths)
{
    objLayout.setDBFileName(paths.glbLayoutDbPath);
    objLayout.DBFileNameDflt = Survey::DefaultFileName;
    objLayout.DBPassword = secret(u"SurveyPassword"_s);
}

QString defaultSurveyPath()
{
    return workFile(u"ZVFiles/"_s + Survey::DefaultFileName);
}
