#include "sys/Gifts.h"

#include "data/GiftData.h"
#include "sys/echo/notYet.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "type/GiftType.h"

#include <array>

namespace {
struct GiftLook {
    IconId picture;
    Gifts::Colours colours;
};

// By GiftType
constexpr std::array<GiftLook, 8> looks {{
    {IconId::Gift_1, {0xFDCF17, 0xC87203}},
    {IconId::Gift_5, {0x93EBF5, 0x2A84B6}},
    {IconId::Gift_10, {0xA9BF5B, 0x3B5E1E}},
    {IconId::Gift_25, {0xF8BB01, 0xBD2033}},
    {IconId::Gift_50, {0xE58DE1, 0x73276F}},
    {IconId::Gift_x, {0xEB3F57, 0x8E2029}},
    {IconId::MoneyManyIcon, {0xFDCF17, 0xC87203}},
    {IconId::WinnerIcon, {0xFDCF17, 0xC87203}},
}};

bool isKnown(int giftType) { return giftType >= 0 && giftType < int(looks.size()); }
}

void Gifts::init() {}

void Gifts::startGift(int, const std::shared_ptr<GiftData>&) { notYet("gifts"); }

void Gifts::startSendMoney(const std::shared_ptr<GiftData>&) { notYet("money for the partner of a chat"); }

void Gifts::onGiftSend(const std::shared_ptr<GiftData>&) { S_MONEY_SEND_SUCCESS.invoke(); }

void Gifts::showTutorial()
{
    ServiceScreenManager::showGiftsTutorialScreen();
    // What nobody could show has not been seen.
    if (!ServiceScreenManager::hasOpenedDialog)
        return;
    tuturialShown = true;
    Store::save(Store::VAR_GIFTS_TUTORIAL_SHOWN, true);
}

void Gifts::showGiftInfo(const std::shared_ptr<GiftData>& gift) { ServiceScreenManager::showGiftInfoScreen(gift); }

Gifts::Colours Gifts::getColors(int giftType) { return looks[isKnown(giftType) ? giftType : 0].colours; }

std::optional<IconId> Gifts::getGiftImage(int giftType)
{
    if (!isKnown(giftType))
        return {};
    return looks[giftType].picture;
}
