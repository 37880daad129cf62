#include "app/connections/connectionfields.h"

#include "platform/text/text.h"

#include <algorithm>
#include <QLabel>
#include <QLineEdit>
#include <QRegularExpressionValidator>
#include <QStatusBar>

using namespace Qt::StringLiterals;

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

ComponentPtr<clsPort> createPortSettings(ConnectionState &line)
{
    auto port = createComponent<clsPort>(u"zvPortSetting80.clsPort"_s);
    QObject::connect(port.get(), &clsPort::UpdatePortSettings, port.get(),
        [&line](int number, int bauds, int databits, const QString &parity, double stopbit, int flow, int echo,
            bool force7Bits) {
            line.glbSerial = {number, bauds, databits, parity, stopbit, flow, echo};
            line.glbForce7Bits = force7Bits;
        });
    return port;
}

void showPortSettings(clsPort &port, const ConnectionState &line, bool offerSevenBits)
{
    if (activateIfOpen(port.UserInterfacehWnd()))
        return;
    const tSerialSettings &serial = line.glbSerial;
    port.Initialize(serial.iCommPort, serial.lgBauds, serial.iDatabits, serial.sParity, serial.dStopbit,
        serial.lgHandshaking, serial.lgEcho, line.glbForce7Bits);
    port.Caption = u"Communication Settings"_s;
    port.CallingApplicationName = u"Zarvello"_s;
    port.IsVisiblePortNo = port.IsVisibleCommonSet = port.IsVisibleFlow = port.IsVisibleEcho = true;
    port.IsVisibleResetButton = true;
    port.IsVisibleForce7Bit = offerSevenBits;
    port.Show();
}

void limitPortBox(QLineEdit *box)
{
    box->setValidator(new QRegularExpressionValidator(QRegularExpression(u".{0,4}"_s), box));
}

int portNumberOf(const QString &text)
{
    return toInt32(std::clamp(leadingNumber(text), 0.0, 65535.0));
}
