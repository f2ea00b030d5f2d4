/*
 * Sets up one signed-in app against the local test server and keeps it for all rows, because
 * starting and signing in would otherwise be repeated for each of them. The environment chooses
 * the device's platform, size and language. The app's clock goes by hand and runs ahead of the
 * server's, so several steps here keep the two sides together. rest() is the centre: it plays
 * frames until the screen is calm and no answer is due, and most other methods end with it.
 * goHome() undoes what a row may have left behind, and has to come before the next row.
 */
#include "Posture.h"

#include "StillCamera.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Background.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/HttpClient.h"
#include "platform/Reachability.h"
#include "platform/ScreenTurn.h"
#include "platform/TextField.h"
#include "screens/RootScreen.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallControl.h"
#include "sys/callManager/CallManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"

#include <QDateTime>

namespace {
// The size is that of the upright device in pixels; followPhone() swaps its sides when the phone
// lies.
struct Kind {
    const char* name;
    const char* platform;
    double density;
    QSize size;
    const char* language;
};

// The first is played always, the others with POSTURES=all.
constexpr Kind kinds[] = {
    {"small", "android", 240, {480, 800}, "en-US"},
    {"iphone", "ios", 458, {1125, 2436}, "en-US"},
    {"desktop", "desktop", 96, {1000, 700}, "en-US"},
    {"german", "android", 240, {480, 800}, "de-DE"},
    {"russian", "android", 240, {480, 800}, "ru-RU"},
    {"iphone4", "ios", 326, {640, 960}, "de-DE"},
    {"iphone5", "ios", 326, {640, 1136}, "ru-RU"},
    {"usual", "android", 320, {720, 1280}, "en-US"},
    {"low", "desktop", 96, {900, 430}, "en-US"},
    {"big", "desktop", 96, {1900, 1000}, "de-DE"},
    {"slim", "android", 400, {1080, 2400}, "ru-RU"},
    {"worldwide", "android", 240, {480, 800}, "en-US"},
};

const Kind& kind()
{
    const QByteArray name = qgetenv("POSTURE_PHONE");
    const auto found
        = std::find_if(std::begin(kinds), std::end(kinds), [&name](const Kind& one) { return name == one.name; });
    // A name that is unset or unknown gives the first kind, without a word about it.
    return found == std::end(kinds) ? kinds[0] : *found;
}

// People and their words on the phone named "worldwide"; who writes last stands first.
struct Foreigner {
    const char* uid;
    const char* name; // rows tap some of the usual ones
    const char* words;
};
constexpr Foreigner foreigners[] = {
    {"u2000", "김서연 (회사)", "안녕하세요! 내일 오후 세 시에 역 앞에서 만날까요? 늦으면 전화 주세요."},
    {"u2003", "محمد عبد الرحمن الهاشمي", "صباح الخير، هل نلتقي غدًا الساعة 3:30 أمام المحطة؟ لا تنسَ العقد."},
    {"u2004", "יעל בן־דוד", "בוקר טוב! ניפגש מחר ב־15:30 ליד התחנה? שָׁלוֹם"},
    {"u2005", "さくら・フィガロ", "おはようございます。明日は「ガリレオ」で、お昼ごはんを一緒に食べませんか？"},
    {"u2007", "歐陽靜齡", "會議改到下午三點，請提前十分鐘到，並帶上合同的原件。"},
    {"u2008", "ภาณุ วงศ์สวัสดิ์", "พรุ่งนี้เจอกันที่สถานีตอนบ่ายสามโมงครึ่งนะครับ"},
    {"u2001", "Anna Keller 안나", "좋아요 👍 그럼 내일 봐요"},
};

bool isWorldwide() { return kind().name == std::string_view("worldwide"); }

std::unique_ptr<Phone>& only()
{
    // A static within a function, so that it exists whenever it is first asked for, whatever the
    // order in which the files are initialized.
    static std::unique_ptr<Phone> phone;
    return phone;
}

class LastTest : public testing::Environment {
public:
    // Ends the phone after the last test but before main() returns, while the static objects that
    // it uses still exist.
    void TearDown() override { only().reset(); }
};
// GoogleTest takes ownership of the environment, so nobody else may delete it.
const testing::Environment* const lastTest = testing::AddGlobalTestEnvironment(new LastTest);

bool awaitsSomething() { return HttpClient::isBusy() || Background::isBusy(); }

// A caret blinks also at rest.
bool hasOnlyCaret(const Stage& stage, const QRect& box)
{
    const auto field = stage.focus();
    // All that is painted inside the focused field, with two pixels around it, passes for the
    // caret.
    return field && field->measure(&stage).adjusted(-2, -2, 2, 2).toAlignedRect().contains(box);
}

// Beside a phone a press is enough.
bool takesFocus(const std::shared_ptr<Node>& node)
{
    const auto field = std::dynamic_pointer_cast<TextField>(node);
    return field && field->editing().selectable;
}
}

Phone& Phone::current()
{
    // The constructor is private, which rules out std::make_unique.
    if (!only())
        only().reset(new Phone);
    return *only();
}

Phone::Phone()
{
    static StillCamera camera;
    MediaDevices::provide(&camera, true);
    // Platform, language and clock are set before start(), so that the app finds them when it
    // builds its first screen. The names of the foreigners are told to the server before the
    // sign-in, too.
    pose(kind().platform, kind().density, kind().size);
    Device::facts().languages = QStringList {kind().language};
    Clock::setManual(QDateTime::currentMSecsSinceEpoch());
    // The mark of who is online comes when it likes.
    for (int person = 0; person < 20; person += 3)
        tell(QStringLiteral("online u%1 off").arg(2000 + person));
    if (isWorldwide())
        for (const Foreigner& person : foreigners)
            tell(QStringLiteral("rename %1 %2").arg(QLatin1String(person.uid), QString::fromUtf8(person.name)));
    start();
    signIn();
    if (isWorldwide())
        hearForeigners();
}

void Phone::signIn()
{
    // The home screen opens with the chats, whatever tab was saved before.
    Store::save(Store::VAR_ROOT_SCREEN_TAB, RootScreen::CHATS_SCREEN_ID);
    bool asked = false;
    const auto keep = make<Object>();
    // The listener refers to a local variable, so it is bound to an object that lives as long as
    // this function.
    Auth::S_GET_SMS_CODE_RESPOND.add(bound(keep.get(), [&asked] { asked = true; }));
    // NaN means that the server's time is not known yet; the code is requested once it is.
    EXPECT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    const QString number = "41" + QString(LocalServer::demoPhone);
    Auth::authorize_requestCode(number);
    EXPECT_TRUE(untilTrue([&asked] { return asked; }));
    DialogManager::closeDialog(); // that a code is on its way
    Auth::authorize_sendCode(number, LocalServer::code);
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
    // The home screen appears before its data does. Without this wait the first row would meet
    // chats that are still coming in.
    EXPECT_TRUE(untilTrue(
        [] { return WS::connected() && ChatManager::latestsResponded() && PayAPIManager::isSwissApiChecked(); }));
    rest();
}

void Phone::hearForeigners()
{
    for (const Foreigner& person : foreigners) {
        // Asked anew for each person, as a message that has come in may change the chats. They
        // write in the order of the table, so the last of them writes last. Who has no private
        // chat is passed over.
        const auto chats = ChatManager::allChats();
        const auto found = std::ranges::find_if(chats, [&person](const auto& chat) {
            return chat->type() == ChatRoomType::PRIVATE && chat->getUser(QLatin1String(person.uid));
        });
        if (found != chats.end())
            tell(QStringLiteral("sayin %1 %2 %3")
                     .arg((*found)->uid(), QLatin1String(person.uid), QString::fromUtf8(person.words)));
    }
    rest();
    seconds(30); // banners tell it, too
}

bool Phone::moves()
{
    const QRect painted = stage().painted().boundingRect();
    // Nothing painted, or nothing but the caret, is rest.
    if (painted.isEmpty() || hasOnlyCaret(stage(), painted))
        return false;
    if (!CallManager::isActive())
        return true;
    // A camera that sees nothing new is painted all the time.
    const QImage before = std::exchange(m_seen, stage().image().copy());
    // The picture is kept for the next call. The first call in a call has an older picture or none
    // to compare with, and so counts as movement.
    return before != m_seen;
}

// Frames take no time here, but the server's messages do: so at last it gets its turn, and they a moment to come.
bool Phone::rest(double moment)
{
    // Forty calm frames in a row are needed, and a single restless one starts the count again. As
    // each try takes at least forty frames, two hundred allow five tries at most.
    constexpr int calmFrames = 40;
    constexpr int mostFrames = 200;
    int calm = 0;
    for (int i = 0; i < mostFrames; ++i) {
        const bool waits = awaitsSomething();
        // Waits in real time, with a limit, so that an answer which never comes can't hold up the
        // loop for good.
        if (waits)
            untilTrue([] { return !awaitsSomething(); }, 1);
        // In every frame, since the focus may have moved or the display turned in the one before.
        followPhone();
        if (CallManager::isActive())
            CallControl::onPing(); // time goes more quickly than for the other side
        frames();
        calm = waits || moves() ? 0 : calm + 1;
        if (calm < calmFrames)
            continue;
        // Time goes more quickly than for the server, whose silence would end the connection.
        server.order("packet {}");
        // Here it is good when the wait runs out: nothing has come within the moment, so the
        // screen is at rest. If something does come, the calm frames are counted from the start.
        if (!untilTrue([this] { return awaitsSomething() || moves(); }, moment))
            return true;
        calm = 0;
    }
    return false;
}

// The keyboard comes with the focus, and a display that turns makes another stage.
void Phone::followPhone()
{
    const auto field = stage().focus();
    const bool isPhone = Device::facts().isPhone;
    // Such a screen keeps its upright size even when the phone lies.
    const bool isUpright = kind().platform == QLatin1String("ios") || ScreenTurn::isKeptUpright();
    const QSize size = m_isLying && !isUpright ? kind().size.transposed() : kind().size;
    const double longer = std::max(size.width(), size.height());
    // The keyboard takes 0.387 of the longer side, but no more than half the height. A phone of
    // 480 x 800 gets 309 when upright; lying, with a height of 480, it gets 240.
    stage().setKeyboardHeight(
        isPhone && field && field->takesKeyboard() ? int(std::min(0.387 * longer, 0.5 * size.height())) : 0);
    stage().resize(size);
}

void Phone::lay(bool lying)
{
    m_isLying = lying;
    // A desktop has no orientation to report; for it only the size changes.
    if (Device::facts().isPhone)
        stage().setOrientation(lying ? QStringLiteral("rotatedLeft") : QStringLiteral("default"));
    followPhone();
}

void Phone::scrollTo(const QString& text)
{
    const double x = 0.1 * stage().width();
    // Gives up after eight drags without a failure, so the caller finds out when it looks for the
    // text.
    for (int i = 0; i < 8 && !sees(text); ++i) {
        double y = 0.7 * stage().height();
        // A drag that begins on a field would go to the field, so the finger starts a tenth of the
        // height further up until it meets none.
        while (takesFocus(stage().hit({x, y})))
            y -= 0.1 * stage().height();
        drag({x, y}, {x, y - 2 * Config::FINGER_SIZE()}, 1000);
        rest();
    }
}

void Phone::scrollToTop()
{
    rest();
    const double x = 0.02 * stage().width(); // beside what is chosen by a press
    // The top is reached when a drag down changes no text. The loop rests before it compares, so
    // that a list still gliding isn't taken for one that has stopped.
    for (QStringList before; texts() != before; rest()) {
        before = texts();
        drag({x, 0.5 * stage().height()}, {x, 0.95 * stage().height()});
    }
}

void Phone::hold(const QString& text)
{
    const QPointF point = centre(text);
    press(point.x(), point.y());
    seconds(1);
    release(point.x(), point.y());
    rest();
}

void Phone::openChat(const QString& uid)
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::User;
    data->usersUIDs = {uid};
    MobileGui::showChatScreen(data);
    // The chat is there before its messages are, and resting on an empty one would show another
    // screen.
    EXPECT_TRUE(untilTrue([] {
        const auto chat = ChatManager::getCurrentChat();
        return chat && !chat->messages().empty();
    }));
    rest();
}

void Phone::openTab(int number)
{
    constexpr int tabs = 5;
    // The middle of the tab: on a width of 480 each takes 96, so tab 0 is tapped at 48 and tab 4
    // at 432. The height is the middle of the bar, above the offset at the bottom.
    tap(stage().width() / tabs * (number + 0.5),
        stage().height() - Config::APPLE_BOTTOM_OFFSET() - Config::TOP_BAR_HEIGHT() / 2.0);
    rest();
}

void Phone::signOut()
{
    Auth::clearAuthorization();
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::AuthScreen; }));
}

void Phone::openServers()
{
    tell("expect The time of your phone is wrong"); // it runs ahead while it waits for rest
    MobileGui::changeMainScreen(Screens::PaymentsScreen);
    rest();
}

void Phone::openPayments()
{
    openServers();
    // The choice is there until a server has been chosen, so later rows don't meet the button.
    if (sees(Lang::loginToEuropeButton))
        tap(Lang::loginToEuropeButton);
    closeDialogs();
}

// The bank tells one thing after the other, and asks again.
void Phone::closeDialogs()
{
    // Rests first, because a dialog may still be on its way, and again after each one, because
    // closing it may bring the next. Five is the limit, so that endless news can't hang the test.
    rest();
    for (int i = 0; i < 5 && DialogManager::hasOpenedDialog; ++i) {
        DialogManager::closeDialog();
        rest();
    }
}

void Phone::goHome()
{
    // Without focus the keyboard goes at the next followPhone().
    stage().setFocus(nullptr);
    // The order matters: signing in needs the network, and hanging up needs the connection to the
    // server.
    if (!Reachability::hasNetwork()) {
        Reachability::setNetwork(true);
        EXPECT_TRUE(untilTrue([] { return WS::connected() && NetworkManager::isConnected(); }));
    }
    if (!Auth::hasSession())
        signIn();
    if (CallManager::isActive()) {
        // A screen that never rests lets so much time pass that the connection is made anew.
        EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
        server.order("hangup"); // unless it has ended there
    }
    // Outside the condition, so it also holds when the call has just ended by itself.
    EXPECT_TRUE(untilTrue([] { return !CallManager::isActive(); }));
    // The phone's clock runs ahead, and the payments would refuse it.
    server.tell("clock " + QString::number((Clock::now() - QDateTime::currentMSecsSinceEpoch()) / 1000));
    ForwardingManager::clearForwardingMessage(); // else it waits in the next row's chat, too
    MobileGui::uncoverMainScreen();
    closeDialogs();
    const auto root = [] { return std::dynamic_pointer_cast<RootScreen>(MobileGui::centerScreen->currentScreen()); };
    // A home screen that is already there is kept, with its state.
    if (!root())
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
    if (!untilTrue([&] { return root() && !MobileGui::centerScreen->busy(); })) {
        // After this failure the row is still played, from wherever the phone is; the texts show
        // where it got stuck.
        ADD_FAILURE() << "no way home; there is " << texts().join(" | ").toStdString();
        return;
    }
    if (!root()->isCurrentTab(RootScreen::CHATS_SCREEN_ID))
        openTab(0);
    rest();
}
