/*
 * Tries the community app first and opens the web page if that reports no success. A null nickname
 * does nothing.
 */
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"

#include "Config.h"
#include "bridges/CommunityApp.h"
#include "platform/Application.h"
#include "utils/Urls.h"

void OpenOrbifynProfileAction::execute()
{
    if (!m_nickname.isNull() && !CommunityApp::openProfile(m_nickname))
        Application::openUrl(webPage(m_nickname));
}

QString OpenOrbifynProfileAction::webPage(const QString& nickname)
{
    // Encoded, so that characters such as & in a nickname cannot start another parameter.
    return Config::URL_ORBIFYN_PROFILE() + Urls::encode(nickname) + QStringLiteral("&frommvx=1&mob=1");
}
