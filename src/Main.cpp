/*
 * Sets up the stage and the interface, and turns uncaught errors into reports to the server. An
 * error goes from onGlobalError through Delayed to report, and from there to send, which gathers
 * the version, user, screen, platform and recent echo messages. Network errors with listed ids
 * leave this path early and are only echoed.
 */
#include "Main.h"

#include "Config.h"
#include "MobileGui.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Stage.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/echo/EchoParser.h"
#include "sys/echo/echo.h"
#include "sys/php/PHP.h"
#include "utils/Digest.h"

#include <algorithm>

namespace {
constexpr const char* statusBar = "#cd3f43";
// Streams and sockets of network requests: their callers hear of these errors themselves.
constexpr int networkErrors[] = {2029, 2031, 2032};

// An error can come before the interface exists, so the manager and the shown class are each
// checked before use, and a fixed text stands in for a missing one.
QString screenText()
{
    if (!MobileGui::centerScreen)
        return QStringLiteral(" NO SCREEN MANAGER");
    const ScreenClass* shown = MobileGui::centerScreen->currentScreenClass();
    if (!shown)
        return QStringLiteral(" NO SCREEN CLASS");
    return QLatin1Char(' ') + shown->text() + QStringLiteral(" > ")
        + MobileGui::centerScreen->currentScreen()->getAdditionalDebugInfo();
}

void send(const QString& message)
{
    echo(QStringLiteral("Main"), QStringLiteral("onGlobalError"));
    // Read before clearStock below; its digest also goes along with the report.
    const QString last = EchoParser::lastMessage();
    const QStringList lines {
        message.isEmpty() ? QStringLiteral("UNKNOWN ERROR") : message,
        QStringLiteral("version: ") + QLatin1String(Config::VERSION),
        QStringLiteral("user: ") + (Auth::username().isNull() ? QStringLiteral("null") : Auth::username()),
        QStringLiteral("screen: ") + screenText(),
        QStringLiteral("platform: ") + Device::facts().manufacturer,
        QStringLiteral("last message:"),
        last,
    };
    PHP::call_reportAdd({}, lines.join(QLatin1Char('\n')) + QLatin1Char('\n'), EchoParser::stock(), Digest::md5(last));
    // Cleared only after the call, so the stock is still there to be sent, and the next report
    // starts with what was echoed since.
    EchoParser::clearStock();
}

void report(const QString& message)
{
    // An error in here would report itself in each frame, for ever.
    try {
        send(message);
    } catch (const std::exception& error) {
        echo(QStringLiteral("Main"), QStringLiteral("onGlobalError"), QString::fromUtf8(error.what()), true);
    }
}
}

Main::Main(Stage* stage)
    : m_stage(stage)
{
}

void Main::construct()
{
    m_stage->setQuality(Quality::Low);
    // Debug builds don't register the handler, so there uncaught errors are not reported from
    // here.
    if (!Device::facts().debugBuild)
        Application::onUncaughtError().add(&Main::onGlobalError);
    if (Config::PLATFORM_ANDROID())
        Application::setStatusBarColour(QLatin1String(statusBar));
    m_stage->addChild(shared<Node>(this));
    MobileGui::create(shared<Sprite>(this), m_stage);
}

void Main::onGlobalError(UncaughtError& error)
{
    // Comes before the check of ids, so it covers the network errors too.
    error.preventDefault();
    if (std::find(std::begin(networkErrors), std::end(networkErrors), error.id) != std::end(networkErrors)) {
        echo(QStringLiteral("Main"), QStringLiteral("onGlobalerror"),
            QStringLiteral(" error: ") + QString::number(error.id), true);
        return;
    }
    // The text is copied into the function, which therefore doesn't need error to exist any more
    // when it runs.
    Delayed::answer(1, [message = error.message] { report(message); });
}
