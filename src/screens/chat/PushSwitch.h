#pragma once

#include "platform/Object.h"

#include <QString>

class ChatVO;
class SettingsColumn;
class SettingsRow;

// The row in a chat's settings that switches its push notifications.
class PushSwitch : public Object {
public:
    PushSwitch(SettingsColumn& column, const std::shared_ptr<ChatVO>& chat);

protected:
    void construct() override;

private:
    void onSwitch(bool on);
    void onStatus(bool allowed, const QString& chatUID);

    SettingsColumn& m_column;
    std::shared_ptr<ChatVO> m_chat;
    std::shared_ptr<SettingsRow> m_row {};
};
