/*
 * Opens gift pages, paid-ban pages, the picture viewer, the cropper, a news dialog and some
 * service screens, each straight through the manager that shows it. Several rows need nothing but
 * the call; freeFromJail() and removePicture() first bring about the ban or the chat message they
 * rely on. anna() supplies the same person to gifts, bans and pictures, which lets
 * showProtection() prepare her data before showing them.
 */
#include "Posture.h"

#include "data/GiftData.h"
#include "data/paidBan/PaidBanProtectionData.h"
#include "data/screenAction/customActions/RemoveImageAction.h"
#include "gui/lightbox/LightBox.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "platform/Clock.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/PaymentsNewsVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
using Open = std::function<void(Phone&)>;

// Looked up anew in each call. showProtection() sets the protection on one result and shows
// another, so it relies on the manager giving out the same object.
std::shared_ptr<UserVO> anna() { return UsersManager::getFullUserData("u2001"); }

Open service(const ScreenClass& screen)
{
    // Holds a reference, so the screen must outlive the table.
    return [&screen](Phone&) { ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, screen); };
}

// --- Gifts ---

std::shared_ptr<GiftData> received()
{
    const auto gift = make<GiftData>();
    gift->type = GiftType::GIFT_25;
    gift->currency = "EUR";
    gift->comment = "Happy birthday, and thank you for all that you have done for us in the last year!";
    gift->user = anna();
    return gift;
}

// --- Paid bans ---

void freeFromJail(Phone& phone)
{
    const auto user = UsersManager::getFullUserData("u2006");
    // A ban that is still running serves as well. The wait below watches the same user object, so
    // it relies on the ban being entered there and not in a new one.
    if (!user->banRavloVO())
        phone.tell("ban u2006 3");
    EXPECT_TRUE(phone.untilTrue([&user] { return user->banRavloVO() != nullptr; }));
    PaidBan::paidUnbanUser(user);
}

void showProtection(Phone&)
{
    const auto protection = make<PaidBanProtectionData>();
    // Milliseconds are turned into seconds and a day of 86400 seconds is added: 1,700,000,000,000
    // becomes 1,700,000,000 and then 1,700,086,400. The time therefore lies ahead when the page is
    // shown.
    protection->canceled = double(Clock::unixMilliseconds() / 1000 + 86400);
    anna()->setPaidPanProtection(protection);
    PaidBan::showProtection(anna());
}

// --- Pictures ---

void showPicture(Phone&)
{
    const QString url = anna()->getAvatarURLProfile(800);
    // The picture is added before it is shown, and both calls use the same URL. One made for
    // another size might not match the entry.
    LightBox::add({.url = url});
    LightBox::show(url, anna()->getDisplayName(), true);
}

// It is asked for above the viewer.
void removePicture(Phone& phone)
{
    phone.openChat("u2000");
    // Taken before the viewer opens, while the chat is sure to be the current one; back() needs at
    // least one message.
    const auto message = ChatManager::getCurrentChat()->messages().back();
    showPicture(phone);
    // The viewer has to be up before the question, or it could come to lie over it.
    phone.rest();
    make<RemoveImageAction>(*message)->execute();
}

// Stays as long as the process.
void crop(Phone&)
{
    static const auto cropper = make<ImagePreviewCrop>();
    const auto shared = makeIcon(IconId::CHAT_BACK_3, 720, 1280);
    // The width is used for both sides, so an image of 720 by 1280 gives a square of 720. The copy
    // starts at the upper left corner, and the lower 560 rows are left out.
    const auto photo = make<ImageBitmapData>("photo", shared->width(), shared->width()); // fits the frame
    photo->copyPixels(*shared, photo->rect(), {0, 0});
    cropper->display(photo, nullptr, nullptr);
}

void showNews(Phone&)
{
    DialogManager::showWebViewDialog(make<PaymentsNewsVO>(QJsonObject {{"id", 1}, {"header", "Terms"}, {"body", ""},
                                         {"type", "Confirmation required"}}),
        nullptr);
}

// In payForUnban one line is listed in three languages, as the time in it runs on in each of them,
// and the picture changes with it.
const Posture rows[] = {
    {"giftInfo", [](Phone&) { ServiceScreenManager::showGiftInfoScreen(received()); }},
    {"giftsTutorial", [](Phone&) { ServiceScreenManager::showGiftsTutorialScreen(); }},

    {"payForBan", [](Phone&) { PaidBan::paidBanUser(anna()); }},
    {"payForUnban", &freeFromJail,
        {{"Ban will expire", "the minutes go on"}, {"Restzeit der Sperre", "as above"}, {"Бан закончится", "as above"},
            {"the picture differs", "the minutes go on"}}},
    {"buyProtection", [](Phone&) { PaidBan::buyProtection(); }},
    {"protection", &showProtection},
    {"ownBans", [](Phone&) { PaidBan::showMyBans(); }},

    {"picture", &showPicture},
    {"removedPicture", &removePicture, {{"can't be seen", "an iPhone that turns the picture closes the question"}}},
    {"cropper", &crop, {{"the picture differs", "what was in the frame stays there, as far as it still fills it"}}},
    {"news", &showNews},

    {"introduction", service(Screens::AppIntroScreen)},
    {"enterPromocode", service(Screens::EnterPromocodePopup)},
    {"enterPromocodeScreen", service(Screens::EnterPromocodeScreen)},
};
}

INSTANTIATE_TEST_SUITE_P(popup, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
