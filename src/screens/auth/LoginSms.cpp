/*
 * Listens to the Android extension's status events, picks out those that carry a message, and
 * passes on a code found in it. Without the extension, listen() and stop() do nothing.
 */
#include "screens/auth/LoginSms.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"

#include <QRegularExpression>

void LoginSms::listen()
{
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->onStatus().add(bind<&LoginSms::onStatus>(this));
}

void LoginSms::stop()
{
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->onStatus().remove(bind<&LoginSms::onStatus>(this));
}

QString LoginSms::codeIn(const QString& message)
{
    const QString brand = Config::SMS_BRAND();
    // Only the brand's first letter may vary in case: "Morvane" becomes "[Mm]orvane". The
    // whitespace after six digits rules out longer numbers, and the rest of the brand is escaped
    // to be matched literally.
    const QString anyCase = QStringLiteral("[%1%2]").arg(brand.left(1).toUpper(), brand.left(1).toLower());
    // "123456 is your code for Morvane"
    const QRegularExpression pattern(
        QStringLiteral("^([0-9]{6})\\s.+") + anyCase + QRegularExpression::escape(brand.mid(1)),
        QRegularExpression::DotMatchesEverythingOption);
    const auto match = pattern.match(message);
    return match.hasMatch() ? match.captured(1) : QString();
}

void LoginSms::onStatus(const StatusEvent& event)
{
    if (event.code != QLatin1String("sms_recieved"))
        return;
    if (const QString code = codeIn(event.level); !code.isNull())
        onCode(code);
}
