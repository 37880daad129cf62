#include "app/common/state/usersettings.h"

#include "platform/boxes/orderline.h"

using namespace Qt::StringLiterals;

bool clsUser::UpdateDetails()
{
    sName = askOrderLine({.prompt = u"Enter your Name"_s, .title = u"User Details - Name"_s, .text = sName});
    sCompanyName = askOrderLine(
        {.prompt = u"Enter your Company Name"_s, .title = u"User Details - Company"_s, .text = sCompanyName});

    QString warning;
    for (int attempt = 0; attempt < 6; ++attempt) {
        sEmailAddress = askOrderLine({.prompt = u"Enter your Email Address (name@example.com)"_s + warning,
            .title = u"User Details - Email"_s,
            .text = sEmailAddress});
        if (IsEmailValid())
            return true;
        warning = u"\r\n\r\nYou must enter a valid email address\r"
                  "This information will be used to contact you if necessary."_s;
    }
    return false;
}

bool clsUser::IsEmailValid() const
{
    const auto at = sEmailAddress.indexOf(u'@');
    const auto lastPoint = sEmailAddress.lastIndexOf(u'.');
    const auto ending = sEmailAddress.size() - lastPoint - 1;
    return at > 0 && lastPoint > at + 1 && ending >= 2;
}
