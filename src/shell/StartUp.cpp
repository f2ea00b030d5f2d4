/*
 * Brings up the static managers in two steps, by calling their init functions in a fixed order.
 * startManagers handles what needs only the stage, and startSession what needs a session. Nothing
 * is returned or checked here, so a manager that has to find another one ready depends purely on
 * its place in the list.
 */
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
#include "sys/chatManager/FreshProfiles.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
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

void StartUp::startManagers(Stage* stage)
{
    // These four get the stage before any manager below starts, so an init further down that draws
    // or shows a toast finds it set.
    Loop::init(stage);
    RenderUtils::stageRef = stage;
    ToastMessage::setStage(stage);
    ImagePreviewCrop::setStage(stage);
    NativeExtensionController::init();
    PushNotificationsNative::init();
    NetworkManager::init();
    MessagesController::init();
    Swiper::init(stage);
    WS::init();
    CallManager::init();
    GlobalSettings::initSettings();
    PhonebookManager::init();
    BusinessListManager::init();
    ImageManager::init();
    SoundController::init();
    InnerNotificationManager::init(stage);
    ChatManager::init();
    FreshProfiles::init();
    SelectAdresseeScreen::init();
    CallsHistoryManager::init();
    AnswersManager::init();
    QuestionsManager::init();
    ChannelsManager::init();
    PhotoGaleryManager::init();
    // Gifts adds its handlers to the signals of SentPayments and InvoiceManager here. Standing
    // before SentPayments::init, it is already listening should that start report payments of an
    // earlier run.
    Gifts::init();
    PayAPIManager::init();
    SentPayments::init();
    ReferralProgram::init();
    PaidBan::init();
}

// Runs again with every new session, so whatever is called here must bear repeated calls within
// one run of the program.
void StartUp::startSession()
{
    SQLite::init();
    GlobalDate::init();
    UsersManager::init();
    // The signals to watch are passed in; a control with a click signal of its own has to join
    // this list to be watched as well.
    StatManager::init({ScreenManager::S_SCREEN_INITED, {&BitmapButton::S_CLICK, &OptionSwitcher::S_CLICK}});
}
