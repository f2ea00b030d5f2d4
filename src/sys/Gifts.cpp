#include "sys/Gifts.h"

#include "sys/echo/notYet.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"

void Gifts::startGift(int, const std::shared_ptr<GiftData>&) { notYet("gifts"); }

void Gifts::startSendMoney(const std::shared_ptr<GiftData>&) { notYet("money for the partner of a chat"); }

void Gifts::showTutorial()
{
    ServiceScreenManager::showGiftsTutorialScreen();
    // What nobody could show has not been seen.
    if (!ServiceScreenManager::hasOpenedDialog)
        return;
    tuturialShown = true;
    Store::save(Store::VAR_GIFTS_TUTORIAL_SHOWN, true);
}
