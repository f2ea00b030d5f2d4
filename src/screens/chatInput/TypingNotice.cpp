/*
 * Sends the writing notice for the open chat over the socket and drops calls that follow the last
 * notice too closely.
 */
#include "screens/chatInput/TypingNotice.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "type/WSMethodType.h"
#include "vo/ChatVO.h"

namespace {
constexpr qint64 timeBetween = 5000; // milliseconds
}

bool TypingNotice::isPossible()
{
    return ChatManager::getCurrentChat() && MobileGui::mainScreenClass() == &Screens::ChatScreen;
}

void TypingNotice::send()
{
    // The first notice goes out without a wait, as m_last is still -1. After one at 10000, a call
    // at 14999 is dropped and one at 15000 passes.
    if (!isPossible() || (m_last >= 0 && Clock::now() - m_last < timeBetween))
        return;
    if (OutgoingMessages::isAskerUnknown(*ChatManager::getCurrentChat()))
        return;
    // Set only now, so a call turned away above does not start the pause.
    m_last = Clock::now();
    const QString chat = ChatManager::getCurrentChat()->uid();
    // Without a name the notice is not shown.
    const QString name = ChatManager::isAnon(chat) ? QString(Lang::textIncognito) : Auth::username();
    WSClient::call_chatSendAll(chat,
        {{"method", WSMethodType::CHAT_USER_WRITING}, {"userUID", Auth::uid()}, {"userName", name}, {"chatUID", chat}});
}
