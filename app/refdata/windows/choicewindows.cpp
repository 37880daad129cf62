#include "app/refdata/windows/choicewindows.h"

#include "app/refdata/windows/frmclassquantity.h"
#include "app/refdata/windows/frmipcardusage.h"

using namespace Qt::StringLiterals;

namespace {

/// A window that hides has an answer; one that closes has none.
template <class Window> std::optional<QStringList> answerOf(const Choice &choice)
{
    FormSlot<Window> window;
    window.load(choice, windowInFront())->showModal();
    return window.get() ? std::optional(window.get()->answer()) : std::nullopt;
}

}

void registerReferenceDataWindows()
{
    registerChoice(u"frmCLASSquantity"_s, answerOf<frmCLASSquantity>);
    registerChoice(u"frmIpCardUsage"_s, answerOf<frmIpCardUsage>);
}
