#include "app/sitesurvey/commonrows.h"
#include "app/sitesurvey/largez1modules.h"
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/survey/codes.h"

void createLayoutDBSmallZ1(Program &program)
{
    for (const auto kind : Z1ModuleKinds)
        program.site.glbModuleTypes.*kind = Survey::NoSuchModule;

    buildSurveySilently(program, [&program](SurveyWriter &survey) {
        writeSystemProfile(survey, program);
        writeSuperloop(survey, 0, false);
        copyCardCrossReference(survey, program.paths);
        if (isHardwareKnown(program)) {
            writeNetworkEquipment(survey, program.site);
            writeLicences(survey, program.site);
        }
    });
}
