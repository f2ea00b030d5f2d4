/*
 * Gives the chat engine's tests a signed-in user, a log of the signals the engine raises, and
 * helpers that cut and restore the connection or put the app away. Each signal adds one letter to
 * a shared string, so a test can wait for a letter instead of writing a listener. The helpers act
 * on the server and the platform, then poll until the engine has caught up. Tests that need a gap
 * in the history call cutOff, let others write, and then call comeBack.
 */
#pragma once

#include "MobileGui.h"
#include "platform/Application.h"
#include "platform/Reachability.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"

// A signed-in user beside the bank, who hears what the chat engine tells.
class ChatEngineTest : public EngineTest {
protected:
    ChatEngineTest()
    {
        server.tell("echo off");
        // Listeners are added before signIn, so what is raised during signing in is logged as
        // well.
        ChatManager::S_LATEST.add(&log<'L'>);
        ChatManager::S_LATEST_REPOSITION.add(&log<'r'>);
        ChatManager::S_LATEST_OVERRIDE.add(&log<'o'>);
        ChatManager::S_MESSAGE.add(&log<'m'>);
        ChatManager::S_MESSAGE_UPDATED.add(&log<'u'>);
        ChatManager::S_CHAT_READY.add(&log<'R'>);
        ChatManager::S_CHAT_OPENED.add(&log<'O'>);
        ChatManager::S_ERROR_CANT_OPEN_CHAT.add(&log<'E'>);
        ChatManager::S_CHAT_STAT_CHANGED.add(&log<'s'>);
        ChatManager::S_CHAT_ENDED.add(&log<'X'>);
        ChatManager::S_PIN.add(&log<'p'>);
        ChatManager::S_HISTORICAL_MESSAGES.add(&log<'h'>);
        signIn();
    }

    template <char sign> static void log() { signs += QLatin1Char(sign); }
    // Static, so letters of earlier steps stay in it: clear it right before the action whose
    // letter is awaited.
    static inline QString signs {};

    bool isConfirmed(const ChatVO& chat)
    {
        // The chat must have a message, since back() of an empty list is undefined. It looks at
        // the last one alone, so it returns at once if that is already confirmed.
        return untilTrue([&] { return chat.messages().back()->id() > 0; });
    }

    // Asks for the messages before ID + 1, so the wanted one comes first: for message 41 it passes
    // 42. The optional keeps "no answer yet" apart from "not liked".
    bool isLikedAtServer(const ChatMessageVO& message)
    {
        std::optional<bool> isLiked;
        PHP::chat_getMessages(
            [&](const PHPRespond& respond) {
                isLiked = make<ChatMessageVO>(respond.data["messages"][0].toObject())->isLiked();
            },
            message.chatUID(), {}, qint64(message.id()) + 1);
        return untilTrue([&] { return isLiked.has_value(); }) && *isLiked;
    }

    static ChatManager::Chat anyGroup()
    {
        return findFirst(ChatManager::allChats(), [](const auto& chat) { return chat->type() == "group"; });
    }

    static bool hasWordsOfAnother(const ChatManager::Chat& chat)
    {
        // A positive ID rules out chats without a message and those whose last one is still
        // unsent.
        return chat->messageID() > 0 && chat->messageWriterUID() != Auth::uid();
    }

    // What the server still has to say is said by then.
    void rest()
    {
        // The condition can't come true, so this waits the whole half second.
        untilTrue([] { return false; }, 0.5);
    }

    bool isStored(const char* key, const QString& chatUID)
    {
        // Loading answers later, perhaps after this method has returned, so the flag is shared
        // rather than captured by reference. Each poll starts a load and returns what has been
        // found so far. The quotes keep c1 from matching c12.
        const auto found = std::make_shared<bool>();
        return untilTrue([=] {
            Store::load(key, [=](const QJsonValue& stored) {
                *found = *found || Json::write(stored).contains('"' + chatUID + '"');
            });
            return *found;
        });
    }

    static void putAway()
    {
        // The flag is set before the listeners are called, so they already see the new state;
        // comeToFront keeps the same order.
        MobileGui::isActive = false;
        Application::onDeactivate().call();
    }

    static void comeToFront()
    {
        MobileGui::isActive = true;
        Application::onActivate().call();
    }

    int reports()
    {
        rest();
        // A chat can be reported as read by a PHP call or by a WS packet, so both are added up,
        // after a rest for late ones.
        return callsOf("chat.updateUnreaded") + int(server.log().count("WS chatUserEnter"));
    }

    // The user's chat with u2005, on the screen, where two messages are missing that the phone knows by their count.
    ChatManager::Chat openWithoutUnread(bool isConnected)
    {
        loadList();
        const auto chat = ChatManager::getChatWithUsersList({"u2005"});
        // The messages are said while cut off, so they do not arrive live. After comeBack the chat
        // list knows the last text and the count, but the messages themselves are missing.
        cutOff();
        server.tell("sayin " + chat->uid() + " u2005 Please call\nsayin " + chat->uid() + " u2005 the hospital");
        comeBack();
        EXPECT_TRUE(untilTrue([&] { return chat->message() == "the hospital"; }));
        if (isConnected)
            server.tell("hold chat.hGetMessages");
        else
            cutOff();
        lookAt(Screens::ChatScreen);
        ChatManager::openChatByVO(chat);
        // Opening the chat must not report it as read while the user can't see what is unread.
        EXPECT_EQ(reports(), 0);
        EXPECT_GE(chat->unreaded(), 2);
        return chat;
    }

    void cutOff()
    {
        // The network goes first; with it still on, the engine could reconnect right after the
        // drop. A failed ASSERT leaves just this method, and the test goes on.
        Reachability::setNetwork(false);
        server.tell("drop");
        ASSERT_TRUE(untilTrue([] { return !WS::connected() && !NetworkManager::isConnected(); }));
    }

    void comeBack()
    {
        Reachability::setNetwork(true);
        // Returns once WS is connected. What was missed may still be on its way, so wait for it
        // separately.
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    }
};
