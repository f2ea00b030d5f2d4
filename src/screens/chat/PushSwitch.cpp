/*
 * Ties one switch row to the push setting of a chat in both directions: a tap is sent to the
 * server, and a status that comes from there moves the switch.
 */
#include "screens/chat/PushSwitch.h"

#include "gui/components/SettingsColumn.h"
#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/errors/tellFailure.h"
#include "sys/ws/WSClient.h"
#include "vo/ChatVO.h"

PushSwitch::PushSwitch(SettingsColumn& column, const std::shared_ptr<ChatVO>& chat)
    : m_column(column)
    , m_chat(chat)
{
}

void PushSwitch::construct()
{
    m_row = m_column.addRow({.icon = IconId::SWFSettingsIcon_notification,
        .title = Lang::textNotifications,
        .isOn = m_chat->getPushAllowed(),
        .onSwitch = bind<&PushSwitch::onSwitch>(this)});
    // The signal is joined after the row exists, because onStatus() uses the row without a check.
    WSClient::S_PUSH_CHAT_STATUS.add(bind<&PushSwitch::onStatus>(this));
}

// The user's other phone may have switched it.
void PushSwitch::onStatus(bool allowed, const QString& chatUID)
{
    if (chatUID == m_chat->uid())
        m_row->setIsOn(allowed);
}

void PushSwitch::onSwitch(bool on)
{
    // The row has already moved when this runs, so a request that could not be sent turns it back:
    // a failed switch to on ends as off.
    if (!tellUnlessSent(ChatManager::changeChatPushNotificationsStatus(m_chat->uid(), on)))
        m_row->setIsOn(!on);
}
