#pragma once

#include "data/HitZoneData.h"
#include "platform/Object.h"

#include <QJsonObject>

class ChatMessageMenu;
class ChatMessageVO;
class ChatVoices;
class IChatHost;
class List;
class ListItem;

// What a tap on a message does, by what was hit in its row. Most taps also show the message's time, or hide it again; a
// long press opens the menu.
class ChatMessageTaps : public Object {
public:
    ChatMessageTaps(IChatHost& host, const std::shared_ptr<List>& list, const std::shared_ptr<ChatVoices>& voices)
        : m_host(host)
        , m_list(list)
        , m_voices(voices)
    {
    }

protected:
    void construct() override;

private:
    using Message = std::shared_ptr<ChatMessageVO>;

    struct Tap {
        Message message {};
        Message shown {}; // what it forwards, else itself
        HitZoneData zone {};
    };
    // Gives whether the time comes or goes.
    using Handler = bool (ChatMessageTaps::*)(const Tap& tap);
    struct Zone {
        const char* name;
        Handler handler;
    };
    static const Zone zones[];

    void onTap(const std::shared_ptr<Object>& record, int index);
    void onHold(const std::shared_ptr<Object>& record);
    bool act(const Tap& tap);

    bool onBubble(const Tap& tap);
    bool onAvatar(const Tap& tap);
    bool onBotMenu(const Tap& tap);
    bool onGift(const Tap& tap);
    bool onNews(const Tap& tap);
    bool onSound(const Tap& tap);
    bool onSpeaker(const Tap& tap);
    bool onInvoiceCancel(const Tap& tap);
    bool onInvoiceReject(const Tap& tap);
    bool onInvoicePay(const Tap& tap);
    bool onVideoCancel(const Tap& tap);
    bool onVideoResend(const Tap& tap);
    bool onVideoSave(const Tap& tap);
    bool onLike(const Tap& tap);
    bool onUnlike(const Tap& tap);
    bool onReactions(const Tap& tap);

    void showPicture(const Tap& tap);
    void watchOpenPicture(const Tap& tap, const QString& url);
    void onRemoved(const QJsonObject& removal);
    void sellPicture(const Tap& tap);
    void showNews(const Tap& tap);

    IChatHost& m_host;
    std::shared_ptr<List> m_list;
    std::shared_ptr<ChatVoices> m_voices;
    std::shared_ptr<ChatMessageMenu> m_menu {};
    double m_openMessage = 0; // whose picture is in the viewer
    QString m_openPicture {};
};
