/*
 * Follows what the user writes, edits, removes, likes and forwards from ChatManager to the server
 * and back, while the connection, the database or the answers fail along the way. A message is
 * shown at once under a negative id, and the same object gets a positive one when the server
 * confirms it, which is what tests wait for before they go on. The device's view, read with
 * shown(), is then compared with the server's, read with textsAtServer(), to find lost, doubled or
 * misplaced messages. The order of cutOff, send and comeBack matters, as it decides whether a
 * message has to wait.
 */
#include "sys/chatManager/ChatEngineTest.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Settings.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/toastMessage/ToastMessage.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/QuestionVO.h"

using OutgoingMessagesTest = ChatEngineTest;

TEST_F(OutgoingMessagesTest, aMessageStaysAsItIsWhenItsChangeIsRefused)
{
    const auto chat = open();
    const QStringList before = shown(*chat, 1);
    // Ids are doubles, and QString::number would by default write 1234567 as 1.23457e+06. The
    // format 'f' without decimals keeps every digit, so the refusal names the right message.
    const QString id = QString::number(chat->messages().back()->id(), 'f', 0);
    const QString refusal
        = R"(packet {"method":"%1","data":{"error":true,"reason":"No access","chatUID":"%2","id":%3}})";
    for (const char* method : {"msgChange", "msgRemove"})
        server.tell(refusal.arg(method, chat->uid(), id));
    // This message follows the refusals down the same connection. Once it is shown they have been
    // handled, and the message before it must still be there with its old text.
    server.tell("say Next");
    const QStringList after = before + QStringList("Next");
    EXPECT_TRUE(untilTrue([&] { return shown(*chat, 2) == after; })) << shown(*chat, 2).join('|').toStdString();
}

TEST_F(OutgoingMessagesTest, aMessageThereAndBack)
{
    server.tell("echo on");
    const auto chat = open();
    const auto before = chat->messages().size();
    ChatManager::sendMessage("Grüezi 王 😀");
    // The message is in the list as soon as sendMessage returns; the second one counted below is
    // the server's echo.
    ASSERT_EQ(chat->messages().size(), before + 1);
    const auto sent = chat->messages().back();
    EXPECT_LT(sent->id(), 0);
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == before + 2; }));
    // The pointer was taken before the confirmation, so this shows that the id changes inside the
    // same object and no new message takes its place.
    EXPECT_GT(sent->id(), 0);
    EXPECT_EQ(shown(*chat, 2), QStringList({"Grüezi 王 😀", "Grüezi 王 😀"}));
    EXPECT_EQ(textsAtServer(chat->uid(), 2), shown(*chat, 2));
    EXPECT_EQ(chat->unreaded(), 0);

    // One stored row for each, also after the chat is opened anew.
    const QString uid = chat->uid();
    // Read before closing, because closeChat empties the list. If the row with the negative id
    // stayed in the database beside the confirmed one, the reopened chat would show the text
    // twice.
    const QStringList all = shown(*chat, 20);
    ChatManager::closeChat();
    EXPECT_TRUE(chat->messages().empty());
    ChatManager::openChatByUID(uid);
    ASSERT_TRUE(untilTrue([&] { return !chat->messages().empty(); }));
    EXPECT_EQ(shown(*chat, 20), all);
}

TEST_F(OutgoingMessagesTest, whatIsWrittenOfflineLeavesOnceAndInOrder)
{
    const auto chat = open();
    cutOff();
    for (const char* text : {"one", "two", "three"})
        ChatManager::sendMessage(text);
    EXPECT_EQ(shown(*chat, 3), QStringList({"one", "two", "three"}));
    comeBack();
    ASSERT_TRUE(isConfirmed(*chat));
    // A second break after everything is confirmed gives messages wrongly kept as unsent a chance
    // to leave again.
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    comeBack();
    ChatManager::sendMessage("four");
    ASSERT_TRUE(isConfirmed(*chat));
    // The fifth text shows what stands before "one". Had "one" arrived twice in a row, the list
    // would read one, one, two, three, four, and the last four alone would not reveal it.
    const QStringList all = textsAtServer(chat->uid(), 5);
    EXPECT_EQ(all.mid(1), QStringList({"one", "two", "three", "four"}));
    EXPECT_NE(all.front(), "one");
    EXPECT_EQ(shown(*chat, 4), all.mid(1));
}

TEST_F(OutgoingMessagesTest, tenMinutesWithoutTheServerEndInOneRound)
{
    loadList();
    const auto chat = open();
    const auto other = ChatManager::getChatWithUsersList({"u2005"});
    const int unread = other->unreaded();
    const auto chats = ChatManager::allChats().size();
    const int calls = callsOf("chat.hLatest");
    server.tell("away 6"); // longer than a busy machine takes for the ten minutes
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ChatManager::sendMessage("written meanwhile");
    server.tell("sayin " + other->uid() + " u2005 Call me");
    seconds(600);
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    ChatManager::getChats();
    ASSERT_TRUE(untilTrue([&] { return other->message() == "Call me" && isConfirmed(*chat); }));
    EXPECT_EQ(other->unreaded(), unread + 1);
    // The incoming message must land in the chat already listed, so the number of chats stays the
    // same and only the unread count rises.
    EXPECT_EQ(ChatManager::allChats().size(), chats);
    EXPECT_EQ(textsAtServer(chat->uid(), 2).filter("written meanwhile").size(), 1);
    // Attempts to reconnect during the ten minutes must not pile up into requests for the list:
    // after the return at most two more are allowed than before.
    EXPECT_LE(callsOf("chat.hLatest"), calls + 2);
}

TEST_F(OutgoingMessagesTest, whatIsWrittenBeforeTheDatabaseIsOpenIsNotLost)
{
    const auto chat = open();
    cutOff();
    // The message is written between clear() and init(), when no database can take it. The line
    // comes back only after isReady(), so the message has to outlast the opening of the database
    // first.
    SQLite::clear();
    ChatManager::sendMessage("early bird");
    SQLite::init();
    ASSERT_TRUE(untilTrue([] { return SQLite::isReady(); }));
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return chat->messageID() > 0 && chat->message() == "early bird"; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("early bird"));
}

TEST_F(OutgoingMessagesTest, whatNoDatabaseHoldsLeavesAllTheSame)
{
    const auto chat = open();
    cutOff();
    // The database is not opened again in this test, so the message has to wait in memory and
    // leave from there.
    SQLite::clear();
    ChatManager::sendMessage("homeless");
    comeBack();
    ASSERT_TRUE(isConfirmed(*chat));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("homeless"));
}

TEST_F(OutgoingMessagesTest, aPinLocksWhatIsSentUnderIt)
{
    const auto chat = open();
    ChatManager::addPin("abcdef");
    ChatManager::sendMessage("between us");
    ASSERT_TRUE(isConfirmed(*chat));
    // A leading '!' marks a text locked with the PIN. The chat's own key does not open it, so the
    // text read at the server below still hides the words.
    EXPECT_TRUE(chat->messages().back()->originalText().startsWith('!'));
    EXPECT_EQ(shown(*chat, 1), QStringList("between us"));
    EXPECT_FALSE(textsAtServer(chat->uid(), 1).first().contains("between"));

    signs.clear();
    ChatManager::removePin();
    // The PIN is gone by now, so decrypting has only the chat's key to work with, and the message
    // must remain marked as crypted.
    chat->messages().back()->decrypt(chat->chatSecurityKey(), chat->pin());
    EXPECT_TRUE(chat->messages().back()->crypted());
    EXPECT_EQ(signs.count('p'), 1);
}

TEST_F(OutgoingMessagesTest, aKeptPinLocksAlsoWhatIsSentFromElsewhere)
{
    loadList();
    const auto locked = ChatManager::getChatWithUsersList({"u2005"});
    // The PIN is written straight to the store under the chat's uid, bypassing addPin. The chat
    // object knows nothing of it, and sending has to find it there.
    Store::save("paranoic_" + locked->uid(), Crypter::crypt("abcdef", Config::RELAY_KEY()));
    const auto other = open();
    // The chat written to is not the open one, and the call reports that the message waits. A
    // second message follows directly; that "two" ends as the newest shows that the order is kept.
    EXPECT_EQ(ChatManager::sendMessage("one", {.chatUID = locked->uid()}), ChatManager::Sending::Waits);
    ChatManager::sendMessage("two", {.chatUID = locked->uid()});
    ASSERT_TRUE(untilTrue([&] { return locked->messageID() > 0 && locked->message() == "two"; }));
    EXPECT_TRUE(locked->messageVO()->originalText().startsWith('!'));
    EXPECT_EQ(shown(*other, 1).filter("two").size(), 0);
}

TEST_F(OutgoingMessagesTest, aPinKeptWhileTheServerNamesTheChatIsFoundAgain)
{
    loadList();
    leaveChatWith("u2003");
    cutOff();
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    // Static because the handler below cannot capture. It keeps the dialog unanswered, so that the
    // test can choose the moment of the "Yes".
    static std::shared_ptr<DialogData> question;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        question = std::dynamic_pointer_cast<DialogData>(data);
    });
    ChatManager::addPin("abcdef");
    ChatManager::sendMessage("between us");
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal(); }));
    ASSERT_TRUE(question);
    DialogManager::closeDialog();
    // The answer comes only after the server has named the chat. The PIN must therefore be kept
    // under the new uid; under the local one the reopened chat would not find it.
    question->callback(1); // "Yes"
    // As after a restart
    chat->setPin({});
    ChatManager::closeChat();
    EXPECT_EQ(open("u2003")->pin(), "abcdef");
}

TEST_F(OutgoingMessagesTest, editedAndRemovedMessages)
{
    const auto chat = open();
    ChatManager::sendMessage("teh");
    ASSERT_TRUE(isConfirmed(*chat));
    // An edit changes the text but not the time of writing, so the creation time is noted here to
    // be compared after it.
    const double created = chat->messageVO()->created();
    EXPECT_TRUE(
        ChatManager::updateMessage("the", {.messageId = chat->messages().back()->id(), .chatUID = chat->uid()}));
    ASSERT_TRUE(untilTrue([&] { return shown(*chat, 1).first() == "the"; }));
    EXPECT_EQ(chat->message(), "the");
    EXPECT_EQ(chat->messageVO()->created(), created);

    const auto size = chat->messages().size();
    ChatManager::removeMessage(chat->messages().back());
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == size - 1; }));
    // With the newest message removed, the chat's preview has to fall back to an earlier one and
    // not keep the removed text.
    EXPECT_NE(chat->message(), "the");
    EXPECT_NE(textsAtServer(chat->uid(), 1).first(), "the");
}

TEST_F(OutgoingMessagesTest, aChatWithoutItsKeyFetchesItBeforeItSends)
{
    const auto chat = open();
    chat->updateSecurityKey({});
    // Without a key the result is empty, never the plain text, so nothing can leave unencrypted by
    // mistake.
    EXPECT_EQ(ChatManager::cryptTXT("secret"), QString());
    // A question that got lost is asked again, though the socket stands all the time.
    const char* const api = "URL_PHP_CORE_SERVER";
    const QString address = Settings::text(api);
    // Only the address for API requests is changed, so the request for the key fails while the
    // message waits. Once the address is restored, the repeated request can succeed and release
    // it.
    Settings::set(api, "http://127.0.0.1:1/");
    ChatManager::sendMessage("not without a key");
    seconds(1);
    Settings::set(api, address);
    EXPECT_TRUE(
        untilTrue([&] { return shown(*chat, 1).first() == "not without a key" && chat->messages().back()->id() > 0; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("not without a key"));
}

TEST_F(OutgoingMessagesTest, lastWordsArriveBeforeTheLogout)
{
    const auto chat = open();
    ChatManager::sendMessage("hello");
    ASSERT_TRUE(isConfirmed(*chat));
    ChatManager::sendMessage("bye");
    bool leaves = false;
    InvoiceManager::whenSettled([&] { leaves = true; });
    // The message is still on its way, so the callback must not run inside the call but only after
    // the server has it.
    EXPECT_FALSE(leaves);
    EXPECT_TRUE(untilTrue([&] { return leaves; }));
    EXPECT_EQ(textsAtServer(chat->uid(), 1), QStringList("bye"));

    cutOff();
    ChatManager::sendMessage("too late");
    leaves = false;
    InvoiceManager::whenSettled([&] { leaves = true; });
    // Checked without waiting: with the line cut the callback runs within whenSettled itself, even
    // though a message is left unsent.
    EXPECT_TRUE(leaves) << "nobody waits for a connection";
}

TEST_F(OutgoingMessagesTest, aRefusedMessageLeavesTheDeviceToo)
{
    const auto chat = open();
    const auto before = chat->messages().size();
    server.tell("refuse");
    ChatManager::sendMessage("hello?");
    ASSERT_EQ(chat->messages().size(), before + 1);
    ASSERT_TRUE(untilTrue([&] { return chat->messages().size() == before; }));
    QJsonArray rows;
    bool came = false;
    SQLite::call_getMessages([&](const SQLRespond& respond) { rows = respond.data, came = true; }, chat->uid());
    ASSERT_TRUE(untilTrue([&] { return came; }));
    // An unsent message is stored under a negative id. A positive one in the first row shows that
    // the refused message has left the database as well as the screen.
    EXPECT_GT(rows.first()["id"].toDouble(), 0);
}

TEST_F(OutgoingMessagesTest, aWordToOneMemberNeverReachesTheOthers)
{
    loadList();
    const auto group = anyGroup();
    const QString member = group->partner()->uid();
    cutOff();
    // Sent while offline, so the addressee has to be kept with the waiting message. If it got lost
    // on the way, the whole group would read the words.
    ChatManager::sendTetATetMessage("only you", group->uid(), member);
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return group->messageID() > 0 && group->message() == "only you"; }));
    const QJsonArray messages = messagesAtServer(group->uid());
    EXPECT_EQ(messages.last()["text"], "only you");
    EXPECT_EQ(messages.last()["to"], member);
}

// Ids below 0 are those of unsent messages.
TEST_F(OutgoingMessagesTest, nothingOfTheServersPassesForUnsent)
{
    const auto chat = open();
    cutOff();
    ChatManager::sendMessage("unsent");
    // One template serves for all forged messages: %1 is the chat, given under both spellings of
    // the field, and %2 the id. 9e15 lies just below 2^53 (about 9.007e15), up to which a double
    // holds whole numbers exactly.
    const QString foreign = R"({"chatUID":"%1","chat_uid":"%1","id":%2,"num":1,"created":5,"text":"foreign"})";
    server.tell("answer chat.hGetMessages {\"messages\":[" + foreign.arg(chat->uid()).arg(9e15, 0, 'f', 0) + ','
        + foreign.arg(chat->uid()).arg(-9e15, 0, 'f', 0) + "]}");
    comeBack();
    server.tell("packet {\"method\":\"msgAdd\",\"data\":" + foreign.arg(chat->uid()).arg(-5) + '}');
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1) == QStringList("unsent"); }));
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    comeBack();
    ChatManager::sendMessage("last");
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1) == QStringList("last"); }));
    // The two own messages must be the last at the server. A forged message taken for unsent would
    // have been sent along with them after one of the reconnects.
    EXPECT_EQ(textsAtServer(chat->uid(), 2), QStringList({"unsent", "last"}));
}

TEST_F(OutgoingMessagesTest, aSecretAskersWordsWaitForTheirQuestion)
{
    loadList();
    const auto chat = ChatManager::getChatWithUsersList({"u2005"});
    QJsonObject record = chat->getRawData();
    // Turns an ordinary chat into one about a question that the user owns. Until the question is
    // known, it is open whether the user's name may go with the words.
    record["type"] = "que";
    record["qUID"] = "q1";
    record["ownerID"] = Auth::uid();
    chat->setData(record);
    static Answer<std::shared_ptr<QuestionVO>> reply;
    static std::shared_ptr<QuestionVO> known;
    // The lookup finds nothing while known is null, and the request only stores its callback, so
    // the test decides when and how the question arrives.
    ChatNeighbours::questions.find = [](const QString&) { return known; };
    ChatNeighbours::questions.ask = [](const QString&, const auto& answer) { reply = answer; };
    const QString uid = chat->uid();
    bool isBack = false;
    EXPECT_EQ(ChatManager::sendMessage("who knows?", {.chatUID = uid, .notSent = [&] { isBack = true; }}),
        ChatManager::Sending::Waits);
    ASSERT_TRUE(untilTrue([] { return bool(reply); }));
    // No question could be had, so the message is handed back through notSent instead of leaving
    // with the user's name.
    reply(nullptr);
    EXPECT_TRUE(isBack);

    ChatManager::sendMessage("and now?", {.chatUID = uid});
    ASSERT_TRUE(untilTrue([] { return bool(reply); }));
    EXPECT_NE(textsAtServer(uid, 1).first(), "and now?");
    // Set before the reply, so that a lookup made while the reply is handled finds the same
    // anonymous question.
    known = make<QuestionVO>(
        QJsonObject {{"uid", "q1"}, {"anonymous", true}, {"user", QJsonObject {{"uid", Auth::uid()}}}});
    EXPECT_FALSE(server.log().contains("without a name"));
    reply(known);
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(uid, 1).first() == "and now?"; }));
    EXPECT_TRUE(server.log().contains("without a name"));
}

TEST_F(OutgoingMessagesTest, aForwardedTextMovesWithItsChat)
{
    loadList();
    leaveChatWith("u2003");
    const auto from = open();
    // The forwarded message is in plain text and belongs to another chat, so it has to be
    // encrypted anew for the chat it goes to.
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", from->uid()}, {"user_uid", "u2000"},
        {"usePlainText", true}, {"text", "the code is 12"}});
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
    cutOff();
    ChatManager::openChatByUserUIDs({"u2003"});
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getCurrentChat() != from; }));
    const auto chat = ChatManager::getCurrentChat();
    // The chat is still local here. The text inside the forward must end up readable with the
    // server's key, which the chat gets only after comeBack.
    ForwardingManager::forwardForwardingMessageToCurrentChat();
    comeBack();
    ASSERT_TRUE(untilTrue([&] { return !chat->isLocal() && chat->messageID() > 0; }));
    chat->message();
    const auto payload = chat->messageVO()->systemMessageVO();
    ASSERT_TRUE(payload && payload->forwardVO());
    payload->forwardVO()->decrypt(chat->chatSecurityKey());
    EXPECT_EQ(payload->forwardVO()->text(), "the code is 12");

    // What still waits is not for the next user.
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(message, nullptr);
    Auth::clearAuthorization("");
    EXPECT_TRUE(untilTrue([] { return !ForwardingManager::currentForwardingMessage(); }));
}

TEST_F(OutgoingMessagesTest, aPictureWhoseChatHasEndedIsNotLostInSilence)
{
    loadList();
    const QString uid = open()->uid();
    const QJsonObject payload {
        {"type", "file"}, {"fileType", "cimg"}, {"method", "fileSended"}, {"additionalData", "f1,640,480"}};
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(
        make<ChatMessageVO>(QJsonObject {{"id", 5}, {"chat_uid", uid}, {"user_uid", "u2000"}, {"usePlainText", true},
            {"text", ChatSystemMsgVO::write(payload)}}),
        nullptr);
    // The chat the picture comes from disappears after the picture was picked and before it is
    // forwarded. Its details can then no longer be looked up, and the user has to be told.
    ChatManager::removeUser(uid);
    ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    open("u2001");
    ToastMessage::setStage(&stage());
    ForwardingManager::forwardForwardingMessageToCurrentChat();
    EXPECT_TRUE(until(Lang::sendMessageFail));
}

TEST_F(OutgoingMessagesTest, aFailedChangeIsExplainedInWords)
{
    const auto chat = open();
    server.tell("fail chat.topic io");
    static QString text;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        text = std::dynamic_pointer_cast<DialogData>(data)->text;
        DialogManager::closeDialog();
    });
    ChatManager::changeChatTitle(chat->uid(), "Trip", chat->securityKey());
    ASSERT_TRUE(untilTrue([] { return !text.isEmpty(); }));
    // The message has two parts, what failed and why: "io" as the failure is told as a missing
    // connection.
    EXPECT_EQ(text, Lang::alertChangeChatTitle + "\n" + Lang::alertProvideInternetConnection);
}

TEST_F(OutgoingMessagesTest, aRefusalIsToldThoughTheUserHasOpenedADialogSince)
{
    const auto chat = open();
    static QStringList told;
    told.clear();
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        told += std::dynamic_pointer_cast<DialogData>(data)->text;
    });
    server.tell("fail chat.remove chat.10 No way");
    ChatManager::removeUser(chat->uid());
    // This dialog opens before the refusal arrives. The rest below gives the refusal time to show
    // too early, which would make told hold two texts instead of one.
    DialogManager::alert({.text = "Another one"});
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.remove") == 1; }));
    rest();
    EXPECT_EQ(told, QStringList {"Another one"});
    // Closing the user's dialog is what lets the waiting refusal appear.
    DialogManager::closeDialog();
    EXPECT_TRUE(untilTrue([] { return told.size() == 2; }));
    EXPECT_EQ(told.last(), Lang::alertErrorRemoveUserFromChat.text());
}

TEST_F(OutgoingMessagesTest, likesComeAndGo)
{
    const auto chat = open();
    const auto message = chat->messages().back();
    const auto before = message->reactions.size();
    ChatManager::addMessageReaction(message, Auth::uid(), "like");
    ASSERT_TRUE(untilTrue([&] { return message->reactions.size() == before + 1; }));
    ChatManager::removeMessageReaction(message, Auth::uid(), "like");
    EXPECT_TRUE(untilTrue([&] { return message->reactions.size() == before; }));
}

TEST_F(OutgoingMessagesTest, aLikeEndsAsItWasLeftHoweverSlowTheServerIs)
{
    const auto chat = open();
    const auto message = chat->messages().back();
    const auto before = message->reactions.size();
    const auto tap = [&](bool isLike) {
        (isLike ? ChatManager::addMessageReaction : ChatManager::removeMessageReaction)(message, Auth::uid(), "like");
    };
    server.tell("slow 300");
    // Each row is a quick series of taps, and only its last one counts: the first ends liked, the
    // second not liked, the third liked again.
    for (const std::vector<bool>& taps : {std::vector {true, true}, {false, true, false}, {true, false, true}}) {
        for (const bool isLike : taps)
            tap(isLike);
        bool isSteady = true;
        // Ten looks, a tenth of a second apart, while the slowed answers come in. An answer to an
        // earlier tap that flips the like even briefly is noticed.
        for (int tenths = 0; tenths < 10; ++tenths, seconds(0.1))
            isSteady &= message->isLiked() == taps.back();
        EXPECT_TRUE(isSteady);
        // A bool adds 0 or 1: after the first and third rows there is one reaction more than at
        // the start, after the second none.
        EXPECT_EQ(message->reactions.size(), before + taps.back());
    }
    server.tell("slow 0");
}

TEST_F(OutgoingMessagesTest, aLikeSurvivesALostConnectionAndCountsOnce)
{
    loadList();
    const auto chat = open("u2001"); // 300 messages
    for (int i = 0; i < 10 && chat->messages().size() <= 100; ++i, rest())
        ChatManager::loadChatHistorycalMessages();
    ASSERT_GT(chat->messages().size(), 100);
    // With more than 100 messages loaded, the one at index 20 has at least 80 after it, so the
    // test covers a message far back as well as the newest.
    const ChatManager::Message older = chat->messages()[20], newest = chat->messages().back();
    // Before and after the server has taken it
    for (const char* fault : {"silent on", "slow 60000"})
        for (const auto& message : {older, newest}) {
            // Each message is toggled once per fault. One that starts without a like gets it in
            // the "silent on" round and loses it in the "slow 60000" round, so adding and removing
            // are both interrupted.
            const bool isLiked = !message->isLiked();
            server.tell(fault);
            (isLiked ? ChatManager::addMessageReaction : ChatManager::removeMessageReaction)(message, "", "");
            rest();
            server.tell("drop");
            server.tell("calm");
            EXPECT_TRUE(untilTrue([&] { return isLikedAtServer(*message) == isLiked; }, 20)) << fault;
            // Gives late answers and reloads time to arrive, so the device is compared only after
            // they could have undone the like.
            rest();
            EXPECT_EQ(message->isLiked(), isLiked) << fault;
        }
}

TEST_F(OutgoingMessagesTest, staffHearsOfWhatWasWrittenWithoutAConnection)
{
    loadList();
    ChatManager::openChatByPID(Config::EP_MAIN);
    ASSERT_TRUE(untilTrue([] { return signs.contains('O'); }));
    // Waits for the exact number of announcements in the server's log. The log's count can pass
    // the number but not come back to it, so one announcement too many makes it fail.
    const auto isTold = [this](int times) {
        return untilTrue([=, this] { return server.log().count("WS entryPointStart") == times; }, 20);
    };
    cutOff();
    ChatManager::sendMessage("Help");
    comeBack();
    EXPECT_TRUE(isTold(1));
    ASSERT_TRUE(isConfirmed(*ChatManager::getCurrentChat()));
    server.tell("silent on"); // what leaves now is lost
    ChatManager::sendMessage("Hello?");
    rest();
    server.tell("drop");
    server.tell("calm");
    EXPECT_TRUE(isTold(2));
    ASSERT_TRUE(isConfirmed(*ChatManager::getCurrentChat()));
    // A surplus announcement could come after the first check, so the same number is asked for
    // again after a pause.
    rest();
    EXPECT_TRUE(isTold(2));
}
