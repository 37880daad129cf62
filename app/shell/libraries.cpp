/*
 * Gathers the registration calls of the component libraries in one function, which main runs once,
 * after the check for another running instance and before it creates the program state and loads
 * the main window.
 */
#include "app/shell/libraries.h"

#include "app/prefbp/frmuserchoice.h"
#include "app/refdata/windows/choicewindows.h"
#include "BFLAYOUT/clslayout.h"
#include "CHOICEDESK/clsoptionalchoices.h"
#include "CUSTOMIZELAYOUT/clscustomizelayout.h"
#include "DYNASCRIPT/clsdynascript.h"
#include "MSGBOXOK/clsmsgboxok.h"
#include "PORTSETTINGS/clsport.h"
#include "scripting/scripting.h"

void registerLibraries()
{
    registerScriptingLibrary();
    registerPortSettingsLibrary();
    registerMsgBoxOKLibrary();
    registerChoiceDeskLibrary();
    registerCustomizeLayoutLibrary();
    registerLayoutLibrary();
    registerDynaScriptLibrary();
    registerReferenceDataWindows();
    registerUserChoice();
}
