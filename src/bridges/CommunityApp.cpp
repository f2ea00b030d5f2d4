/*
 * Hands profiles and links of the community's site to its own app through whichever phone
 * extension exists. False from either method tells the caller to use the browser.
 */
#include "bridges/CommunityApp.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/Settings.h"

namespace {
// Of the maker's web site, in front of all their addresses.
QStringList sections()
{
    return Settings::text("COMMUNITY_SECTIONS", "orbifyn/ trader-contest/ strategy-contest/").split(' ');
}

// Without either extension, as on a desktop, the result is false.
bool launch(const QString& kind, const QString& value)
{
    if (MobileGui::androidExtension)
        return MobileGui::androidExtension->launchOrbifyn(kind, value);
    return MobileGui::mte && MobileGui::mte->launchOrbifyn(kind, value);
}
}

bool CommunityApp::openProfile(const QString& nickname) { return launch("profile", nickname); }

bool CommunityApp::openPage(const QString& url)
{
    // The host without its scheme, so links with either scheme match. Sections have no leading
    // slash, so the host must end in one: what follows it, such as orbifyn/abc, is then compared
    // and passed on.
    const QString site = Config::WEB_HOST().section("://", 1);
    for (const char* scheme : {"https://", "http://"}) {
        const QString start = scheme + site;
        const QString page = url.startsWith(start) ? url.mid(start.size()) : QString();
        for (const QString& section : sections())
            if (page.startsWith(section))
                return launch("url", page);
    }
    return false;
}
