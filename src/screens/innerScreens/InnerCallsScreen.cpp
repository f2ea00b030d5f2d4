/*
 * Shows the call log under two filter tabs and turns a tap on a row into a support chat, a new
 * call or a profile. CallsHistoryManager holds the calls; its signal and the base class both lead
 * to fill, which picks the list for the current filter. Activation subscribes before it asks for
 * the calls, and deactivation takes the subscription back.
 */
#include "screens/innerScreens/InnerCallsScreen.h"

#include "MobileGui.h"
#include "gui/list/renderers/ListCallRenderer.h"
#include "langs/Lang.h"
#include "screens/innerScreens/EmptyClip.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "vo/CallsHistoryItemVO.h"

namespace {
constexpr const char* all = "all";
constexpr const char* missed = "missed";
}

InnerCallsScreen::InnerCallsScreen()
    : InnerListScreen(Screens::InnerCallsScreen, "CallsHistory", {{all, Lang::textAll}, {missed, Lang::textMissed}})
{
}

void InnerCallsScreen::createView()
{
    InnerListScreen::createView();
    setEmptyClip(make<EmptyClip>(Lang::youDontHaveCalls, IconId::ContactsIllustration));
}

void InnerCallsScreen::followManagers(bool on)
{
    follow(CallsHistoryManager::S_CALLS, bind<&InnerCallsScreen::fillWhenStill>(this), on);
}

void InnerCallsScreen::activateScreen()
{
    InnerListScreen::activateScreen();
    // The base call returns early for a disposed screen. Stopping here keeps the subscription
    // paired with deactivateScreen, which leaves at once when the flag is not set.
    if (!_isActivated)
        return;
    followManagers(true);
    CallsHistoryManager::activate();
    CallsHistoryManager::getCalls();
    CallsHistoryManager::markNewAsSeen();
}

void InnerCallsScreen::deactivateScreen()
{
    if (!_isActivated)
        return;
    InnerListScreen::deactivateScreen();
    followManagers(false);
    CallsHistoryManager::deactivate();
}

void InnerCallsScreen::fill()
{
    const auto calls
        = filter() == QLatin1String(all) ? CallsHistoryManager::getAllCalls() : CallsHistoryManager::getMissedCalls();
    show({calls.begin(), calls.end()}, rendererOf<ListCallRenderer>, {"avatarURL"});
}

bool InnerCallsScreen::isLoaded() const { return CallsHistoryManager::callsResponded(); }

void InnerCallsScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto call = std::dynamic_pointer_cast<CallsHistoryItemVO>(record);
    if (!call)
        return;
    // The pid is tested before the tapped zone: a record with pid 5 opens the support chat even
    // when the tap hit its call button. With pid 0 the zone decides between a call and the
    // profile.
    if (call->pid() > 0)
        MobileGui::showChatScreen(ChatScreenData::ofSupport(call->pid()));
    else if (list()->tappedZone(index) == QLatin1String(HitZoneType::CALL_USER))
        CallManager::place({.userUID = call->userUID(),
            .backScreen = &Screens::RootScreen,
            .backScreenData = nullptr,
            .userName = call->title(),
            .userAvatar = call->avatarURL()});
    else
        openScreen(Screens::UserProfileScreen, call->user());
}
