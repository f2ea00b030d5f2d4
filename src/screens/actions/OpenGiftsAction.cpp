/*
 * Selects the main payment API, then opens the gift panel or first asks the store whether the
 * tutorial was shown. The answer goes to a free function, so it does not need the action, which
 * ends at once.
 */
#include "screens/actions/OpenGiftsAction.h"

#include "screens/chatInput/ChatInputAndroid.h"
#include "sys/Gifts.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/store/Store.h"

namespace {
void openPanel() { ChatInputAndroid::S_ATTACH.invoke(ChatInputAndroid::ATTACH_GIFT); }

void onStored(const QJsonValue& shown, bool error)
{
    // A failed read counts as "not shown yet".
    if (error || shown.isNull()) {
        Gifts::showTutorial();
        return;
    }
    // Kept in memory, so later runs skip the store.
    Gifts::tuturialShown = true;
    openPanel();
}
}

void OpenGiftsAction::execute()
{
    PayAPIManager::selectMainAPI();
    if (Gifts::tuturialShown)
        openPanel();
    else
        Store::load(Store::VAR_GIFTS_TUTORIAL_SHOWN, &onStored);
    dispose();
}
