#include "scripting/scripting.h"

#include "scripting/calculism.h"
#include "scripting/ismoutput.h"
#include "scripting/ismoutputcalcul.h"
#include "scripting/route.h"

using namespace Qt::StringLiterals;

void registerScriptingLibrary()
{
    registerComponent(u"ZVScripting80.clsRoute"_s, [] { return new clsRoute; });
    registerComponent(u"ZVScripting80.clsCalculISM"_s, [] { return new clsCalculISM; });
    registerComponent(u"ZVScripting80.clsISMOutputCalcul"_s, [] { return new clsISMOutputCalcul; });
    registerComponent(u"ZVScripting80.clsISMOutput"_s, [] { return new clsISMOutput; });
}
