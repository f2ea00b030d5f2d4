#include "shell/StartUp.h"

#include "gui/button/BitmapButton.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "platform/Stage.h"
#include "screens/base/ScreenManager.h"
#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"
#include "sys/Gifts.h"
#include "sys/businessListManager/BusinessListManager.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/notificationManager/PushNotificationsNative.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/settings/GlobalSettings.h"
#include "sys/sound/SoundController.h"
#include "sys/sqlite/SQLite.h"
#include "sys/stat/StatManager.h"
#include "sys/swiper/Swiper.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "utils/GlobalDate.h"
#include "utils/Loop.h"
#include "utils/RenderUtils.h"

namespace {
struct Step {
    const char* name;
    void (*start)(Stage* stage);
};

constexpr Step managers[] = {
    {"Loop", [](Stage* stage) { Loop::init(stage); }},
    {"RenderUtils", [](Stage* stage) { RenderUtils::stageRef = stage; }},
    {"ToastMessage", [](Stage* stage) { ToastMessage::setStage(stage); }},
    {"ImagePreviewCrop", [](Stage* stage) { ImagePreviewCrop::setStage(stage); }},
    {"NativeExtensionController", [](Stage*) { NativeExtensionController::init(); }},
    {"PushNotificationsNative", [](Stage*) { PushNotificationsNative::init(); }},
    {"NetworkManager", [](Stage*) { NetworkManager::init(); }},
    {"MessagesController", [](Stage*) { MessagesController::init(); }},
    {"Swiper", [](Stage* stage) { Swiper::init(stage); }},
    {"WS", [](Stage*) { WS::init(); }},
    {"CallManager", [](Stage*) { CallManager::init(); }},
    {"GlobalSettings", [](Stage*) { GlobalSettings::initSettings(); }},
    {"PhonebookManager", [](Stage*) { PhonebookManager::init(); }},
    {"BusinessListManager", [](Stage*) { BusinessListManager::init(); }},
    {"ImageManager", [](Stage*) { ImageManager::init(); }},
    {"SoundController", [](Stage*) { SoundController::init(); }},
    {"InnerNotificationManager", [](Stage* stage) { InnerNotificationManager::init(stage); }},
    {"ChatManager", [](Stage*) { ChatManager::init(); }},
    {"SelectAdresseeScreen", [](Stage*) { SelectAdresseeScreen::init(); }},
    {"CallsHistoryManager", [](Stage*) { CallsHistoryManager::init(); }},
    {"AnswersManager", [](Stage*) { AnswersManager::init(); }},
    {"QuestionsManager", [](Stage*) { QuestionsManager::init(); }},
    {"ChannelsManager", [](Stage*) { ChannelsManager::init(); }},
    {"PhotoGaleryManager", [](Stage*) { PhotoGaleryManager::init(); }},
    {"Gifts", [](Stage*) { Gifts::init(); }},
    {"PayAPIManager", [](Stage*) { PayAPIManager::init(); }},
    {"SentPayments", [](Stage*) { SentPayments::init(); }},
    {"ReferralProgram", [](Stage*) { ReferralProgram::init(); }},
    {"PaidBan", [](Stage*) { PaidBan::init(); }},
};

constexpr Step session[] = {
    {"SQLite", [](Stage*) { SQLite::init(); }},
    {"GlobalDate", [](Stage*) { GlobalDate::init(); }},
    {"UsersManager", [](Stage*) { UsersManager::init(); }},
    {"StatManager",
        [](Stage*) {
            StatManager::init({ScreenManager::S_SCREEN_INITED, {&BitmapButton::S_CLICK, &OptionSwitcher::S_CLICK}});
        }},
};

template <std::size_t N> void run(const Step (&steps)[N], Stage* stage)
{
    for (const Step& step : steps)
        step.start(stage);
}
}

void StartUp::startManagers(Stage* stage) { run(managers, stage); }

void StartUp::startSession() { run(session, nullptr); }
