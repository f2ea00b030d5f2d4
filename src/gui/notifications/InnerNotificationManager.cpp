/*
 * Queues banners and slides them down from above the stage, one at a time. A push fills a pooled
 * NotificationVO and queues it; showNext takes the front one, draws it on the one canvas and
 * slides it in, onShown starts the timer, hide sends it away, and finish gives it back and calls
 * showNext again. All of this works on the one State, so init has to run before a push. Removing
 * by chat or type touches what waits; the one on show is ended by the timer, a press, forgetChat
 * or forceHide.
 */
#include "sys/notificationManager/InnerNotificationManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/Value.h"
#include "gui/lightbox/UI.h"
#include "gui/notifications/BannerPlane.h"
#include "gui/notifications/ChatBanners.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/auth/Auth.h"
#include "sys/echo/echo.h"
#include "sys/overlays/Overlays.h"
#include "sys/pool/Pool.h"
#include "sys/theme/AppTheme.h"

#include <algorithm>
#include <deque>

bool InnerNotificationManager::isPaused = false;

namespace {
constexpr Rgb businessPlane = 0xFF0000;
constexpr int messageIcon = 12;
constexpr int businessIcon = 14;

constexpr double secondsOnShow = 2.5;
constexpr int framesIn = 40;
constexpr int framesOut = 30;
constexpr int framesOfHandOver = 41;
constexpr int mostChats = 5; // whose messages wait to be told
constexpr double shade = 0.4; // black over a banner that is coming or going

using Banner = std::shared_ptr<NotificationVO>;

struct State {
    Stage* stage = nullptr;
    std::shared_ptr<Sprite> holder {};
    std::shared_ptr<Picture> canvas {};
    std::shared_ptr<BannerPlane> plane {};
    int width = 650;

    std::deque<Banner> queue {};
    Banner current {};
    bool clickable = false; // fully shown
    bool leaving = false;
};

State& state()
{
    static auto* now = new State;
    return *now;
}

bool checkStarted(const char* method)
{
    if (!state().holder)
        echo("InnerNotificationManager", method, "not started");
    return state().holder != nullptr;
}

void draw()
{
    const State& now = state();
    now.canvas->setBitmap(now.plane->draw(*now.current, now.width));
}

// reset comes before the mark is taken off, so a banner counts as free only once reset has run.
// Nothing may rely on its fields afterwards.
void giveBack(NotificationVO& banner)
{
    banner.reset();
    banner.setInUse(false);
}

// --- Coming and going ---

void showNext();

// current is emptied before showNext, which would otherwise see a banner still on show and refuse.
// The local ended keeps the object alive until it is given back.
void finish()
{
    state().clickable = false;
    state().leaving = false;
    if (const Banner ended = std::exchange(state().current, nullptr))
        giveBack(*ended);
    state().canvas->setBitmap(nullptr);
    state().canvas->setVisible(false);
    showNext();
}

// The next banner is drawn into the same bitmap while this one still leaves.
void leaveCopy()
{
    const State& now = state();
    const auto copy = make<Picture>(now.plane->copy());
    copy->setY(now.canvas->y());
    // Index 0 puts the copy behind the canvas, so the next banner slides in over it.
    now.holder->addChildAt(copy, 0);
    Tween::to(copy,
        {
            .time = framesOfHandOver,
            .inFrames = true,
            .ease = Ease::QuartInOut,
            .y = copy->y() + BannerPlane::height(),
            .tint = shade,
            .tintColour = 0,
            .onEnd = bound(copy.get(), [copy = copy.get()] { UI::destroy(Object::shared(copy)); }),
        });
}

// With others waiting, a copy slides down out of the way while finish brings the next one in at
// once. With an empty queue the canvas itself goes back up, and finish runs when it is gone. A
// second call while it leaves does nothing.
void hide()
{
    if (!state().current || state().leaving)
        return;
    const auto& canvas = state().canvas;
    state().clickable = false;
    // A press or forceHide can come before the timer ends; left running, it would cut the next
    // banner short.
    Delayed::cancel(&hide);
    Tween::stop(canvas.get());
    if (!state().queue.empty()) {
        leaveCopy();
        finish();
        return;
    }
    state().leaving = true;
    canvas->setHeight(BannerPlane::height() - 1);
    Tween::to(canvas,
        {
            .time = framesOut,
            .inFrames = true,
            .ease = Ease::QuintInOut,
            .y = -BannerPlane::height(),
            .tint = shade,
            .tintColour = 0,
            .onEnd = &finish,
        });
}

void onShown()
{
    state().clickable = true;
    state().canvas->setScaleY(1);
    Delayed::seconds(secondsOnShow, &hide);
}

// Called after a push, at a banner's end and on unpause. When it refuses because of the pause or
// an open dialog, the queue stays as it is until one of these calls comes again.
void showNext()
{
    if (InnerNotificationManager::isPaused || state().current || state().queue.empty() || Auth::isDialogOpened())
        return;
    state().current = state().queue.front();
    state().queue.pop_front();
    draw();
    state().stage->addChild(state().holder);
    const auto& canvas = state().canvas;
    canvas->setVisible(true);
    canvas->setY(-BannerPlane::height());
    // One less than the full height for the time of the move; onShown sets the scale back to 1.
    canvas->setHeight(BannerPlane::height() - 1);
    canvas->setColour(ColourTransform::tint(0, shade));
    Tween::to(canvas,
        {
            .time = framesIn,
            .inFrames = true,
            .ease = Ease::QuartInOut,
            .y = 0,
            .tint = 0,
            .tintColour = 0,
            .onEnd = &onShown,
        });
}

void onPress(PointerEvent& event)
{
    if (!state().clickable)
        return;
    event.stop();
    const Banner banner = state().current;
    // A strip one finger wide at the right edge dismisses: on a stage 600 wide with a finger of
    // 60, from x = 540 on. With callbackData the waiting banners of that chat go too, without it
    // the whole queue.
    if (event.stage.x() >= state().stage->width() - Config::FINGER_SIZE()) {
        if (banner->callbackData)
            InnerNotificationManager::removeNotificationsByChatUID(TextValue::of(banner->callbackData));
        else
            InnerNotificationManager::clearAllNotifications();
    } else {
        banner->callback(banner);
        InnerNotificationManager::S_NOTIFICATION_CLICKED.invoke(banner);
    }
    hide();
}

void pushMessage(const QString& text, const InnerNotificationManager::Tap& callback,
    const std::shared_ptr<Object>& callbackData, int type, Rgb background, int icon)
{
    const Banner banner = InnerNotificationManager::getVO();
    banner->type = type;
    banner->hasIcon = true;
    banner->message = text;
    banner->callback = callback;
    banner->callbackData = callbackData;
    banner->NOTIFICATION_BG_COLOR = background;
    banner->NOTIFICATION_TEXT_COLOR = AppTheme::WHITE;
    banner->iconType = icon;
    InnerNotificationManager::pushNotification(banner);
}

// Leaves the banner on show alone. std::erase_if calls the predicate once for each element, so a
// removed banner is given back just once.
template <class Test> void removeWaiting(Test test)
{
    std::erase_if(state().queue, [&test](const Banner& banner) {
        if (!test(*banner))
            return false;
        giveBack(*banner);
        return true;
    });
}

// Gives whether it stands where an older one of its kind has waited, which says no more.
bool replaceOlder(const Banner& banner)
{
    const QString chatUID = TextValue::of(banner->callbackData);
    const auto older = std::ranges::find_if(state().queue, [&](const Banner& other) {
        return !chatUID.isEmpty() && other->type == banner->type && TextValue::of(other->callbackData) == chatUID;
    });
    if (older == state().queue.end())
        return false;
    // The place in the queue is kept: with A, B and C waiting, a new one for B still comes second.
    giveBack(*std::exchange(*older, banner));
    return true;
}

void dropOldestMessage()
{
    const auto oldest = std::ranges::find(state().queue, NotificationVO::TYPE_NEW_MESSAGE, &NotificationVO::type);
    giveBack(**oldest);
    state().queue.erase(oldest);
}
}

void InnerNotificationManager::init(Stage* stage)
{
    state().stage = stage;
    state().holder = make<Sprite>();
    state().holder->addPointer(PointerKind::Down, &onPress);
    state().canvas = make<Picture>();
    state().plane = make<BannerPlane>();
    state().holder->addChild(state().canvas);
    stage->addChild(state().holder);
    ChatBanners::init();
}

void InnerNotificationManager::setWidth(int width)
{
    if (!checkStarted("setWidth"))
        return;
    state().holder->setClip(QRectF(0, 0, width, BannerPlane::height()));
    if (std::exchange(state().width, width) != width && state().current)
        draw();
}

void InnerNotificationManager::pushNewMessageNotification(
    const QString& text, const Tap& callback, const std::shared_ptr<Object>& callbackData, int type)
{
    pushMessage(text, callback, callbackData, type, BannerPlane::colour, messageIcon);
}

void InnerNotificationManager::pushNewBuissinessNotification(
    const QString& text, const Tap& callback, const std::shared_ptr<Object>& callbackData, int type)
{
    pushMessage(text, callback, callbackData, type, businessPlane, businessIcon);
}

void InnerNotificationManager::pushNotification(const std::shared_ptr<NotificationVO>& notification)
{
    if (!checkStarted("pushNotification"))
        return;
    if (!replaceOlder(notification))
        state().queue.push_back(notification);
    // Counts the waiting banners of this one type; others have no limit, and the one on show is
    // not counted. Five waiting and a message of a sixth chat make six, so the oldest goes and
    // five stay.
    if (std::ranges::count(state().queue, NotificationVO::TYPE_NEW_MESSAGE, &NotificationVO::type) > mostChats)
        dropOldestMessage();
    showNext();
}

std::shared_ptr<NotificationVO> InnerNotificationManager::getVO() { return Pool::getItem<NotificationVO>(); }

// Reads callbackData as the chat UID. Without one it closes the image viewer and stops there.
void InnerNotificationManager::onNotificationClickCallback(const std::shared_ptr<NotificationVO>& notification)
{
    Overlays::close(Overlays::ImageViewer);
    const QString chatUID = TextValue::of(notification->callbackData);
    if (chatUID.isEmpty())
        return;
    const auto data = make<ChatScreenData>();
    data->chatUID = chatUID;
    MobileGui::setBackToMainScreen(*data);
    MobileGui::showChatScreen(data);

    removeNotificationsByChatUID(chatUID);
    ChatBanners::hush(chatUID);
}

void InnerNotificationManager::clearAllNotifications()
{
    removeWaiting([](const NotificationVO&) { return true; });
}

void InnerNotificationManager::removeNotificationsByChatUID(const QString& chatUID)
{
    if (!chatUID.isEmpty())
        removeWaiting([&](const NotificationVO& banner) { return TextValue::of(banner.callbackData) == chatUID; });
}

void InnerNotificationManager::removeNotificationsByType(int type)
{
    removeWaiting([type](const NotificationVO& banner) { return banner.type == type; });
}

void InnerNotificationManager::forgetChat(const QString& chatUID)
{
    // The waiting ones go first: hide brings in the front of the queue at once, which could be
    // another banner of this chat.
    removeNotificationsByChatUID(chatUID);
    if (state().current && TextValue::of(state().current->callbackData) == chatUID)
        hide();
}

void InnerNotificationManager::forceHide()
{
    if (checkStarted("forceHide"))
        hide();
}

// The banner on show still runs to its end and pushes still queue up; showNext just starts no
// other.
void InnerNotificationManager::pause() { isPaused = true; }

void InnerNotificationManager::unpause()
{
    isPaused = false;
    showNext();
}
