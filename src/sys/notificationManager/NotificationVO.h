#pragma once

#include "platform/Callback.h"
#include "platform/Colour.h"
#include "sys/pool/IPoolItem.h"

#include <QString>

// One banner.
class NotificationVO : public Object, public IPoolItem {
public:
    static constexpr int TYPE_DEFAULT = -1; // only the ground and the close icon
    static constexpr int TYPE_NEW_MESSAGE = 1;
    static constexpr int TYPE_BUISSINESS_MESSAGE = 2;
    static constexpr int TYPE_FILE = 3;
    static constexpr int TYPE_PUZZLE = 4; // one was sold

    int type = TYPE_DEFAULT;
    bool hasIcon = false;
    QString message {};
    Answer<std::shared_ptr<NotificationVO>> callback {}; // the tap
    std::shared_ptr<Object> callbackData {}; // of a chat: a TextValue with its uid
    Rgb NOTIFICATION_BG_COLOR = 0xFFFFFF;
    Rgb NOTIFICATION_TEXT_COLOR = 0x000000;
    int iconType = 1; // frame of the icon sheet

    void reset();

    bool inUse() const override { return m_inUse; }
    void setInUse(bool inUse) override { m_inUse = inUse; }
    bool isDisposed() const { return false; }

private:
    bool m_inUse = false;
};
