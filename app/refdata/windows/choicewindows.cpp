#include "app/refdata/windows/choicewindows.h"

#include "app/refdata/windows/frmclassquantity.h"
#include "app/refdata/windows/frmipcardusage.h"

using namespace Qt::StringLiterals;

void registerReferenceDataWindows()
{
    registerChoice(u"frmCLASSquantity"_s, answerOf<frmCLASSquantity>);
    registerChoice(u"frmIpCardUsage"_s, answerOf<frmIpCardUsage>);
}
