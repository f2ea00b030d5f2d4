#pragma once

#include "sys/notificationManager/NotificationVO.h"
#include "sys/signals/Signal.h"

class Stage;

// Banners across the top of the screen, one at a time: for messages of chats that are not on the screen, and for
// finished downloads. See src/gui/notifications.
class InnerNotificationManager {
public:
    static void init(Stage* stage);
    static void setWidth(int width);

    // Of each kind one waits for each chat, the newest, and messages of five chats at most.
    using Tap = Answer<std::shared_ptr<NotificationVO>>;
    static void pushNewMessageNotification(const QString& text, const Tap& callback = {},
        const std::shared_ptr<Object>& callbackData = nullptr, int type = NotificationVO::TYPE_NEW_MESSAGE);
    static void pushNewBuissinessNotification(const QString& text, const Tap& callback = {},
        const std::shared_ptr<Object>& callbackData = nullptr, int type = NotificationVO::TYPE_BUISSINESS_MESSAGE);
    // Any other banner: fill one from getVO().
    static void pushNotification(const std::shared_ptr<NotificationVO>& notification);
    static std::shared_ptr<NotificationVO> getVO();
    static void onNotificationClickCallback(const std::shared_ptr<NotificationVO>& notification); // opens its chat

    // Of those that wait; the banner on show runs its course.
    static void clearAllNotifications();
    static void removeNotificationsByChatUID(const QString& chatUID);
    static void removeNotificationsByType(int type);
    static void forceHide(); // the one on show
    // It is on the screen now: no banner of it stays or comes.
    static void forgetChat(const QString& chatUID);

    static void pause(); // no new banner until unpause()
    static void unpause();
    static bool isPaused;

    static inline constinit Signal<std::shared_ptr<NotificationVO>> S_NOTIFICATION_CLICKED {
        "InnerNotificationManager.S_NOTIFICATION_CLICKED"};
    // A message has come for a chat that is not on the screen.
    static inline constinit Signal<> S_NOTIFICATION_NEED {"InnerNotificationManager.S_NOTIFICATION_NEED"};
};
