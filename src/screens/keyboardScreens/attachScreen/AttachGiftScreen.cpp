/*
 * Makes a button for each gift type, in the order of the list in the loop. The type goes along as
 * the action's data, for the sending, and also chooses the icon, so no label is needed.
 */
#include "screens/keyboardScreens/attachScreen/AttachGiftScreen.h"

#include "data/Value.h"
#include "data/screenAction/customActions/SendGiftAction.h"
#include "gui/button/AttachScreenButton.h"
#include "sys/Gifts.h"
#include "type/GiftType.h"

ActionPanel::Buttons AttachGiftScreen::createButtons() const
{
    Buttons buttons;
    for (const int type : {GiftType::GIFT_1, GiftType::GIFT_5, GiftType::GIFT_10, GiftType::GIFT_25, GiftType::GIFT_50,
             GiftType::GIFT_X}) {
        const auto action = make<SendGiftAction>();
        action->setData(make<NumberValue>(type));
        action->setIconClass(Gifts::getGiftImage(type));
        buttons.push_back(make<AttachScreenButton>(action));
    }
    return buttons;
}
