#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/Application.h"
#include "utils/Urls.h"

namespace {
bool openInApp(const QString& nickname)
{
    const QString kind = QStringLiteral("profile");
    if (MobileGui::androidExtension)
        return MobileGui::androidExtension->launchOrbifyn(kind, nickname);
    return MobileGui::mte && MobileGui::mte->launchOrbifyn(kind, nickname);
}
}

void OpenOrbifynProfileAction::execute()
{
    if (!m_nickname.isNull() && !openInApp(m_nickname))
        Application::openUrl(webPage(m_nickname));
}

QString OpenOrbifynProfileAction::webPage(const QString& nickname)
{
    return Config::URL_ORBIFYN_PROFILE() + Urls::encode(nickname) + QStringLiteral("&frommvx=1&mob=1");
}
