#include "app/connections/connectionfields.h"

#include "app/terminal/connectionsettings.h"
#include "platform/lines/sshline.h"
#include "platform/lines/telnetline.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <algorithm>
#include <QLabel>
#include <QLineEdit>
#include <QStatusBar>
#include <QValidator>

using namespace Qt::StringLiterals;

namespace {

constexpr int HighestPort = 65535;

class PortValidator : public QValidator {
public:
    using QValidator::QValidator;
    State validate(QString &text, int &) const override
    {
        return text.size() <= 5 && typedNumber(text) <= HighestPort ? Acceptable : Invalid;
    }
};

}

QLabel *addStatusLine(FormWindow &window)
{
    auto *line = new QLabel(&window);
    line->setObjectName(u"status_line"_s);
    line->setTextFormat(Qt::PlainText);
    line->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    window.statusBar()->setContentsMargins(12, 0, 12, 2);
    window.statusBar()->addWidget(line, 1);
    QObject::connect(&window, &FormWindow::hint, line, &QLabel::setText);
    return line;
}

ComponentPtr<clsPort> createPortSettings(LineChoice &choice, bool offersSevenBits)
{
    auto port = createComponent<clsPort>(u"zvPortSetting80.clsPort"_s);
    port->IsVisibleForce7Bit = offersSevenBits;
    QObject::connect(port.get(), &clsPort::UpdatePortSettings, port.get(),
        [&choice, offersSevenBits](int number, int bauds, int databits, const QString &parity, double stopbit, int flow,
            int echo, bool force7Bits) {
            choice.serial = {number, bauds, databits, parity, stopbit, flow, echo};
            if (offersSevenBits) // or the box was hidden, and says nothing
                choice.force7Bits = force7Bits;
        });
    return port;
}

void showPortSettings(clsPort &port, const LineChoice &choice)
{
    if (activateIfOpen(port.UserInterfacehWnd()))
        return;
    const tSerialSettings &serial = choice.serial;
    port.Initialize(serial.iCommPort, serial.lgBauds, serial.iDatabits, serial.sParity, serial.dStopbit,
        serial.lgHandshaking, serial.lgEcho, choice.force7Bits);
    port.Caption = u"Communication Settings"_s;
    port.CallingApplicationName = u"Zarvello"_s;
    port.IsVisiblePortNo = port.IsVisibleCommonSet = port.IsVisibleFlow = port.IsVisibleEcho = true;
    port.IsVisibleResetButton = true;
    port.Show();
}

int usualPort(int kind)
{
    return kind == ConnType::Telnet ? TelnetLine::UsualPort : kind == ConnType::Ssh ? SshLine::UsualPort : 0;
}

void limitPortBox(QLineEdit *box)
{
    box->setValidator(new PortValidator(box));
}

int portNumberOf(const QString &text)
{
    return toInt32(std::clamp<double>(typedNumber(text), 0, HighestPort));
}
