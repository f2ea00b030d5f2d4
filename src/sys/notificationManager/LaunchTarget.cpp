/*
 * Holds at most one pending target, a JSON object from a notification or built from a link, and
 * turns it into a screen. A newer target replaces the older one. follow() first asks makeWay()
 * whether a screen can be opened now, and only then takes the target out and hands it to open().
 * While a call is under way, or before there is a session or a main screen, the target stays for a
 * later follow().
 */
#include "sys/notificationManager/LaunchTarget.h"

#include "MobileGui.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "vo/CallVO.h"

namespace {
constexpr const char* TYPE_TEXT = "text";
constexpr const char* TYPE_CHANNEL = "channel";
constexpr const char* TYPE_CHALLENGE = "challenge";
constexpr const char* NEW_PHONE = "new-phone";
constexpr const char* TYPE_URL = "url";
constexpr const char* TYPE_PHASE = "phase";

constexpr const char* linkScheme = "morvane://";

// Made at first use and never destroyed, so it can still be used while the program shuts down.
std::optional<QJsonObject>& launchTarget()
{
    static auto* target = new std::optional<QJsonObject>;
    return *target;
}

void openChat(const QString& chatUID)
{
    const auto data = make<ChatScreenData>();
    data->chatUID = chatUID;
    MobileGui::showChatScreen(data);
}

void openChatWithOrbifynUser(quint32 id)
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::OrbifynId;
    data->orbifynid = id;
    MobileGui::showChatScreen(data);
}

bool open(const QJsonObject& what)
{
    const QString type = Convert::toText(what["type"]);
    const QString screen = Convert::toText(what["screen"]);
    if (type == TYPE_TEXT || type == TYPE_CHANNEL || type == TYPE_CHALLENGE) {
        const QString chatUID = Convert::toText(what["chatUID"]);
        if (chatUID.isEmpty())
            return false;
        openChat(chatUID);
    } else if (type == NEW_PHONE) {
        // Refreshes the contact but shows nothing, hence false: the caller must not believe the
        // user was led somewhere.
        const QString phone = Convert::toText(what["phone"]);
        if (!phone.isEmpty())
            PhonebookManager::updateUserByPhone(phone);
        return false;
    } else if (type == TYPE_URL && screen == "payments") {
        MobileGui::uncoverMainScreen();
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
    } else if (type == TYPE_URL && screen == "chat" && what.contains("orbifynID")) {
        openChatWithOrbifynUser(Convert::toUint32(what["orbifynID"]));
    } else {
        if (type != TYPE_URL)
            echo("LaunchTarget", "open", type + " is not handeled");
        return false;
    }
    return true;
}

std::optional<QJsonObject> targetOf(const QString& link)
{
    const qsizetype scheme = link.indexOf(linkScheme);
    if (scheme < 0)
        return {};
    const QStringList parts = link.mid(scheme + qstrlen(linkScheme)).split('/');
    const QString value = parts.value(1);
    if (parts[0] == "payments")
        return QJsonObject {{"type", TYPE_URL}, {"screen", "payments"}};
    // A qint64 holds every quint32, so an id such as 3000000000 does not turn negative in the
    // JSON.
    if (parts[0] == "user" && !value.isEmpty())
        return QJsonObject {{"type", TYPE_URL}, {"screen", "chat"}, {"orbifynID", qint64(Convert::toUint32(value))}};
    if (parts[0] == "conv" && !value.isEmpty())
        return QJsonObject {{"type", TYPE_TEXT}, {"screen", "chat"}, {"chatUID", value}};
    return {};
}
}

void LaunchTarget::set(const QJsonObject& target) { launchTarget() = target; }

bool LaunchTarget::setLink(const QString& link)
{
    const auto found = targetOf(link);
    // A link that leads nowhere leaves an earlier target in place.
    if (found)
        launchTarget() = found;
    return found.has_value();
}

void LaunchTarget::forget() { launchTarget().reset(); }

QString LaunchTarget::chatUID() { return launchTarget() ? Convert::toText((*launchTarget())["chatUID"]) : QString(); }

// Also called with no target, before the chats of saved messages are shown, so each use of the
// target allows for its absence.
bool LaunchTarget::makeWay()
{
    auto& target = launchTarget();
    // This type asks for no screen: it is dealt with here at once, even during a call, and
    // dropped.
    if (target && Convert::asText((*target)["type"]) == TYPE_PHASE) {
        Auth::updateAfterPhasePush();
        target.reset();
        return false;
    }
    const auto& call = CallManager::getCallVO();
    // Another screen would hide the one on which the talk can be ended.
    if (call && !call->uid.isEmpty())
        return false;
    const bool atLogin = MobileGui::mainScreenClass() == &Screens::AuthScreen;
    // Neither signed in nor at the login screen: the target is kept, as this may still change.
    if (!Auth::hasSession() && !atLogin)
        return false;
    if (MobileGui::dialogShowed)
        DialogManager::closeDialog();
    // At the login screen the target is dropped, so it will not open after the sign-in.
    if (atLogin)
        target.reset();
    return MobileGui::centerScreen && !atLogin;
}

bool LaunchTarget::follow()
{
    if (!launchTarget() || !makeWay())
        return false;
    // The target is taken out before it is opened, so one that open() turns down is not tried
    // again at the next call.
    return open(*std::exchange(launchTarget(), std::nullopt));
}
