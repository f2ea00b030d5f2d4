/*
 * Passes requests to show, close or go back on to whoever listens to its signals, and draws
 * nothing itself. Beside that it remembers the type last shown, whether something is open and
 * which gift is being composed, so that openComposition() can bring the gift dialog back.
 */
#include "sys/serviceScreenManager/ServiceScreenManager.h"

#include "type/Screens.h"
#include "vo/screen/GiftScreenData.h"

constinit Signal<const ScreenClass*, std::shared_ptr<ScreenData>, double, double> ServiceScreenManager::S_SHOW {
    "ServiceScreenManager.S_SHOW"};
constinit Signal<> ServiceScreenManager::S_CLOSE_DIALOG {"ServiceScreenManager.S_CLOSE_DIALOG"};
constinit Signal<> ServiceScreenManager::S_BACK {"ServiceScreenManager.S_BACK"};
bool ServiceScreenManager::hasOpenedDialog = false;
ServiceScreenManager::Type ServiceScreenManager::currentScreenType = TYPE_SCREEN;

namespace {
std::weak_ptr<GiftScreenData>& giftInWork()
{
    // Weak, so that remembering a gift doesn't keep its data alive after the dialog has let go of
    // it.
    static auto* gift = new std::weak_ptr<GiftScreenData>;
    return *gift;
}
}

void ServiceScreenManager::showScreen(
    Type type, const ScreenClass& screen, const std::shared_ptr<ScreenData>& data, double seconds, double opacity)
{
    // Before the layers stand nobody shows it.
    hasOpenedDialog = S_SHOW.callBacksCount() > 0;
    currentScreenType = type;
    // Any other screen clears the gift. All three values are set before the signal, so that
    // listeners already see the new state.
    giftInWork() = screen == Screens::CreateGiftPopup ? std::dynamic_pointer_cast<GiftScreenData>(data) : nullptr;
    S_SHOW.invoke(&screen, data, seconds, opacity);
}

void ServiceScreenManager::showNewGiftDialog(const std::shared_ptr<UserVO>& user, int giftType,
    const std::shared_ptr<GiftData>& predefinedGiftData, bool receiverSecret)
{
    const auto data = make<GiftScreenData>();
    data->user = user;
    data->giftType = giftType;
    data->gift = predefinedGiftData;
    data->receiverSecret = receiverSecret;
    showScreen(TYPE_DIALOG, Screens::CreateGiftPopup, data);
}

void ServiceScreenManager::showGiftInfoScreen(const std::shared_ptr<GiftData>& gift)
{
    const auto data = make<GiftScreenData>();
    data->gift = gift;
    showScreen(TYPE_SCREEN, Screens::GiftInfoScreen, data);
}

void ServiceScreenManager::showGiftsTutorialScreen() { showScreen(TYPE_SCREEN, Screens::GiftsTutorialScreen); }

void ServiceScreenManager::closeView()
{
    // Reset before the signal: if a listener opens another screen at once, its flag is not
    // overwritten.
    hasOpenedDialog = false;
    S_CLOSE_DIALOG.invoke();
}

Answer<> ServiceScreenManager::openComposition()
{
    // Something to reopen exists only while a view is open, the gift's data still live and it has
    // not been sent; otherwise the answer is empty.
    const auto gift = hasOpenedDialog ? giftInWork().lock() : nullptr;
    if (!gift || gift->isSent)
        return {};
    // The returned function holds the gift strongly, so what was entered outlasts the dialog and
    // is shown again from the same data.
    return [gift] { showScreen(TYPE_DIALOG, Screens::CreateGiftPopup, gift); };
}

void ServiceScreenManager::onBack() { S_BACK.invoke(); }
