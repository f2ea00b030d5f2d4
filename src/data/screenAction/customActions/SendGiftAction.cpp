/*
 * Selects the main payment API before it starts the gift, whose type is the number in data.
 */
#include "data/screenAction/customActions/SendGiftAction.h"

#include "sys/Gifts.h"
#include "sys/payments/PayAPIManager.h"

void SendGiftAction::execute()
{
    PayAPIManager::selectMainAPI();
    Gifts::startGift(int(NumberValue::of(data)));
}
