/*
 * Checks a chat from the server's JSON to what the list and the message view show: title, picture,
 * keys, members, pages of messages, read marks and the last message. Pages arrive newest first,
 * while the chat keeps its messages oldest first. The chat holds its last message beside the
 * loaded list, so edits, deletions and PINs have to reach both. Messages still being sent have
 * negative ids until the server's own version replaces them. The second fixture adds a question,
 * whose rows stand before the messages but must not be mistaken for them.
 */
#include "vo/ChatVO.h"

#include "Config.h"
#include "data/Entry.h"
#include "data/screenAction/customActions/CallGetEuroAction.h"
#include "platform/AddressBook.h"
#include "platform/Settings.h"
#include "sys/crypter/Crypter.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/QuestionVO.h"
#include "vo/RecordsTest.h"

#include <cmath>

namespace {
const QString key = QString("Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU");
}

class ChatVOTest : public RecordsTest {
protected:
    static std::shared_ptr<ChatVO> chat(const char* json) { return make<ChatVO>(object(json)); }

    // Joins the messages in list order with blanks. Rows with an action read "action", and a row
    // without text still adds its blank, so rows can be counted in the result.
    static QString texts(const ChatVO& chat)
    {
        QStringList texts;
        for (const auto& message : chat.messages())
            texts += message->action ? "action" : message->originalText();
        return texts.join(' ');
    }

    // Both ends are included and the newest comes first: page(9, 7) holds 9, 8 and 7.
    static QJsonArray page(int newest, int oldest)
    {
        QJsonArray page;
        for (int id = newest; id >= oldest; --id)
            page.append(QJsonObject {{"id", id}, {"text", QString::number(id)}, {"user_uid", "anna"}});
        return page;
    }
};

TEST_F(ChatVOTest, isNamedAfterItsMembers)
{
    // Anonymous members are left out of a group's title, whether the mark is 1 or "1". If nobody
    // else remains, it is "Secret chat". "PRIVATE chat" counts as no title, so the members' names
    // replace it, while a real title such as "Our trip" wins over them.
    const std::pair<const char*, const char*> cases[] {
        {R"({"type":"private","users":[{"uid":"me"},{"uid":"anna","name":"Anna"}]})", "Anna"},
        {R"({"type":"private","users":[{"uid":"me"},{"uid":"anna","name":"Anna","anonym":1}]})", "Secret chat"},
        {R"({"type":"private","users":[{"uid":"me"},{"uid":"u0001"}]})", "(Me) Max"},
        {R"({"type":"private"})", "Empty chat"},
        {R"({"type":"group","title":"PRIVATE chat","users":[{"uid":"a","name":"Al","anonym":"1"},{"uid":"b","name":"Bo"},{"uid":"c","name":"Cy"}]})",
            "Bo, Cy"},
        {R"({"type":"group","users":[{"uid":"a","name":"Al","anonym":1}]})", "Secret chat"},
        {R"({"type":"group","title":"Our trip","users":[{"uid":"b","name":"Bo"}]})", "Our trip"},
        {R"({"type":"public","title":"News","users":[{"uid":"b","name":"Bo"}]})", "News"},
    };
    for (const auto& [json, title] : cases)
        EXPECT_EQ(chat(json)->title(), title) << json;
}

TEST_F(ChatVOTest, loginsOfNumbersReadAsInThePhoneBook)
{
    // The entry has a "+" before the number, but the lookup and the logins go without it.
    AddressBook::provide({.isAllowed = [] { return true; },
        .read =
            [](const Answer<AddressBook::Entries>& answer) {
                answer({{"Aunt Anna", "+41791234567"}});
            }});
    PhonebookManager::getPhones();
    // The phone book may answer later, so the group is built after the name can be found.
    ASSERT_TRUE(untilTrue([] { return !PhonebookManager::getUsernameByPhone("41791234567").isEmpty(); }));
    // "user x1" and "user" hold no number and stay as they are.
    const auto group = chat(
        R"({"type":"group","users":[{"uid":"d","name":"user 41791234567"},{"uid":"e","name":"user x1"},{"uid":"f","name":"user"}]})");
    EXPECT_EQ(group->title(), "Aunt Anna, user x1, user");
}

TEST_F(ChatVOTest, aChangeOfMembersKeepsSecrets)
{
    const auto group = chat(
        R"({"type":"group","users":[{"uid":"a","name":"Al","anonym":1},{"uid":"b","name":"Bo"},{"uid":"c","name":"Cy"}]})");
    // The shortened title is remembered for the width 100. When a member leaves it no longer fits
    // the title and has to be forgotten.
    group->setTruncatedTitle("Bo, ..", 100);
    group->removeUser("c");
    EXPECT_EQ(group->title(), "Bo");
    EXPECT_TRUE(group->getTruncatedTitle(100).isNull());
    // removeUser() has already renewed the title, so there is nothing left to change.
    EXPECT_FALSE(group->updateTitle());
    EXPECT_EQ(group->nameOf("a"), "Secret");
}

TEST_F(ChatVOTest, aGroupWithoutANameIsNamedAfterItsMembersStill)
{
    // The stored form must not present the title made from the names as a given one. Otherwise it
    // would stay "Bo, Cy" after Cy has left.
    const auto stored = chat(R"({"type":"group","users":[{"uid":"b","name":"Bo"},{"uid":"c","name":"Cy"}]})");
    const auto group = make<ChatVO>(stored->getRawData());
    EXPECT_EQ(group->title(), "Bo, Cy");
    group->removeUser("c");
    EXPECT_EQ(group->title(), "Bo");
}

TEST_F(ChatVOTest, aPartOfTheServersObjectChangesThatPartAlone)
{
    const auto group = chat(
        R"({"uid":"c1","type":"group","unreaded":2,"accessed":5,"users":[{"uid":"b","name":"Bo"},{"uid":"c","name":"Cy"}]})");
    const auto bo = group->getUser("b");
    // The text "2" equals the number already held, so nothing changes and there is nothing to
    // write in toString().
    EXPECT_FALSE(group->update({{"unreaded", "2"}, {"accessed", 5}, {"complaint", QJsonValue()}}));
    EXPECT_EQ(group->toString(), "");
    EXPECT_TRUE(group->update({{"complaint", "stop"}}));
    // A complaint answers true even when it is repeated unchanged, and the new members below
    // answer false although they change the title. The answer is therefore no general sign of a
    // change.
    EXPECT_TRUE(group->update({{"complaint", "stop"}}));
    EXPECT_EQ(group->toString(), R"({"complaint":"stop","securityKey":""})");
    EXPECT_EQ(group->unreaded(), 2);

    const QJsonArray members {QJsonObject {{"uid", "d"}, {"name", "Di"}}, QJsonObject {{"uid", "b"}}};
    EXPECT_FALSE(group->update({{"users", members}}));
    // Bo's entry brings just a uid, so his record must be kept along with his name. Cy is missing
    // from the new list and leaves, and the title follows the order of that list.
    EXPECT_EQ(group->getUser("b"), bo);
    EXPECT_EQ(group->title(), "Di, Bo");
}

TEST_F(ChatVOTest, ordinaryMembersOfAChannelStay)
{
    const auto channel = chat(
        R"({"type":"public","users":[{"uid":"me","type":"user"},{"uid":"a","role":"moderator"},{"uid":"!b","type":"bot"}]})");
    // The own user is among the members, which makes the channel a subscribed one.
    EXPECT_TRUE(channel->channelData->subscribed);
    for (const char* uid : {"me", "a", "!b"})
        channel->removeUser(uid);
    EXPECT_EQ(channel->users().size(), 2u);
    // Removing a moderator of a channel takes the role away but keeps the member, now as "user".
    EXPECT_EQ(channel->getUser("a")->role(), "user");
    // This channel has no ownerID. An empty uid must not match that empty owner.
    EXPECT_FALSE(channel->isOwner(""));
}

TEST_F(ChatVOTest, comesBackFromItsStoredForm)
{
    QJsonObject data = object(
        R"({"uid":"c1","type":"group","ownerID":"a","created":1700000000.5,"accessed":1700000001,"unreaded":3,"pushAllowed":false,
            "users":[{"uid":"a","name":"Al"},{"uid":"b","name":"Bo","anonym":1,"role":"moderator"}],
            "message":{"id":7,"text":"hi","created":1700000002,"user_uid":"a","usePlainText":1},"settings":{"mode":"all","info":"SGk="}})");
    // The first 32 characters are the chat's key, what follows belongs to the image key.
    data["securityKey"] = key + "aaa1";
    // The title itself begins with "!", the sign of encrypted text. Once decrypted and stored, it
    // must not be taken for an encrypted one when it is read again.
    data["title"] = '!' + Crypter::crypt("!!wow", key);
    const auto first = make<ChatVO>(data);
    EXPECT_EQ(first->title(), "!!wow");

    // Going through written JSON shows that the stored form survives as text and not just as an
    // object in memory.
    const auto second = make<ChatVO>(Json::parse(Json::write(first->getRawData())).toObject());
    EXPECT_EQ(second->getRawData(), first->getRawData());
    EXPECT_EQ(second->title(), "!!wow");
    EXPECT_EQ(second->chatSecurityKey(), key);
    EXPECT_EQ(second->imageKey(), first->imageKey());
    EXPECT_EQ(second->settings.info, "Hi");
    EXPECT_TRUE(second->getUser("a")->isChatOwner());
    EXPECT_TRUE(second->getUser("b")->isChatModerator() && second->getUser("b")->secretMode());
    EXPECT_EQ(second->message(), "hi");
    // The time is that of the last message, 1700000002 seconds, given in milliseconds. It is not
    // that of "accessed", which is one second earlier.
    EXPECT_EQ(second->getTime(), 1700000002000);
}

TEST_F(ChatVOTest, staffKeepTheNameOfTheirCompany)
{
    const auto chat = make<ChatVO>(object(
        R"({"uid":"c1","type":"group","users":[{"uid":"s","name":"Sue","cm":{"username":"Support of the bank"}}]})"));
    // The stored form has to carry the name from "cm", because it replaces "Sue" for this member.
    // The chat is disposed before the second one is made, so that the name comes from the stored
    // form.
    const QJsonObject stored = chat->getRawData();
    chat->dispose();
    EXPECT_EQ(make<ChatVO>(stored)->getUser("s")->name(), "Support of the bank");
}

TEST_F(ChatVOTest, securityKeysHoldTwo)
{
    // The chat's key has 32 characters in all three cases. One character more gives 11 tiles for
    // the image key; none or two more give no tiles.
    for (const auto& [length, tiles] : {std::pair {32, 0u}, {33, 11u}, {34, 0u}}) {
        const auto chat = make<ChatVO>();
        chat->updateSecurityKey(QString(length, 'a'));
        EXPECT_EQ(chat->chatSecurityKey().size(), 32);
        EXPECT_EQ(chat->imageKey().size(), tiles) << length;
    }
}

TEST_F(ChatVOTest, listsShowAPictureOfTheirSize)
{
    // The size wanted is 0.92 of a finger's size, cut to a whole number. It takes the place of the
    // 90 in "90_3", and the "_3" stays.
    const QString size = QString::number(int(Config::FINGER_SIZE() * 0.92));
    const QString ofPartner = "https://localhost:8443/imageserver/img/p1/" + size + "_3/image.jpg";
    // An anonymous partner shows the secret picture even if an avatar is given. An address on a
    // foreign host is fetched through the server, with its own address escaped. Anything else is a
    // file id: in "f1&key=x" the "&" and "=" are escaped, so the id cannot add a second key.
    // "no_photo" counts like no avatar.
    const std::pair<const char*, QString> cases[] {
        {R"({"type":"private","users":[{"uid":"p","avatar":"https://localhost:8443/imageserver/img/p1/90_3/image.jpg"}]})",
            ofPartner},
        {R"({"type":"private","users":[{"uid":"q","avatar":"https://localhost:8443/imageserver/img/p1/90_3/image.jpg","anonym":1}]})",
            "###secret"},
        {R"({"type":"private","avatar":"https://graph.facebook.com/12/picture"})",
            "https://graph.facebook.com/12/picture?width=" + size + "&height=" + size},
        {R"({"type":"public","avatar":"https://a.b/c d.png"})",
            "https://localhost:8443/?method=img.get&url=https%3A//a.b/c%20d.png&key=web"},
        {R"({"type":"group","avatar":"f1&key=x"})",
            "https://localhost:8443/?method=files.get&key=sessionKey&uid=f1%26key%3Dx&type=image"},
        {R"({"type":"group","avatar":"no_photo"})", {}},
        {R"({"type":"group"})", {}},
    };
    for (const auto& [json, url] : cases)
        EXPECT_EQ(chat(json)->avatarURL(), url) << json;
}

TEST_F(ChatVOTest, picturesOfThePictureServerComeEncrypted)
{
    // Settings outlive the test, so the usual address is put back at the end for the tests that
    // follow.
    const QString usual = Config::URL_IMAGE();
    Settings::set("URL_IMAGE", "https://pictures.example/img/all/");
    const auto group = chat(R"({"type":"public","avatar":"http://pictures.example/img/all/p1/90_3/image.jpg"})");
    EXPECT_EQ(group->avatar(), "https://pictures.example/img/all/p1/90_3/image.jpg");
    Settings::set("URL_IMAGE", usual);
}

TEST_F(ChatVOTest, loadsPagesOnce)
{
    const auto group = chat(R"({"type":"group"})");
    EXPECT_TRUE(group->setMessages(page(9, 7)));
    // The same page again changes nothing, and the answer says so.
    EXPECT_FALSE(group->setMessages(page(9, 7)));
    // A page without a readable message must not wipe the hash by which the last page is known.
    group->addMessages(list("[null]"));
    EXPECT_FALSE(group->lastMessagesHash.isNull());
    group->addMessages(page(6, 5));
    EXPECT_EQ(texts(*group), "5 6 7 8 9");
    // The newest page comes again: older ones stay where they are, unless something is missing between.
    const auto read = group->messages().front();
    // The page 9 to 7 touches what is loaded, so 5 and 6 stay, as the same objects.
    EXPECT_TRUE(group->setMessages(page(9, 7)));
    EXPECT_EQ(group->messages().front(), read);
    EXPECT_TRUE(group->deleteMessage(8));
    EXPECT_EQ(texts(*group), "5 6 7 9");
    EXPECT_TRUE(group->setMessages(page(9, 7)));
    EXPECT_EQ(texts(*group), "5 6 7 8 9");
    // The page ends at 17 and the list at 9. Messages 10 to 16 would be missing without a trace,
    // so the old ones are dropped.
    EXPECT_TRUE(group->setMessages(page(19, 17)));
    EXPECT_EQ(texts(*group), "17 18 19");
}

TEST_F(ChatVOTest, aLikeTakenBackLeavesWithTheNextPage)
{
    const auto group = chat(R"({"type":"group"})");
    group->setMessages(list(R"([{"id":7,"text":"hi","reaction":"{\"like\":2}"}])"));
    const auto message = group->messages()[0];
    ASSERT_EQ(message->reactions.size(), 2u);
    // The text is the same, so the difference lies in the reaction alone. It must still count as a
    // change, and the message object stays while its likes go.
    EXPECT_TRUE(group->setMessages(list(R"([{"id":7,"text":"hi","reaction":null}])")));
    EXPECT_EQ(group->messages()[0], message);
    EXPECT_TRUE(message->reactions.empty());
    // Also one that came live.
    message->addReaction(ChatMessageReaction({{"userUID", "anna"}, {"reaction", "like"}}));
    EXPECT_EQ(message->getClone()->reactions.size(), 1u);
    // A page without the "reaction" field clears the likes just as null does.
    EXPECT_TRUE(group->setMessages(list(R"([{"id":7,"text":"hi"}])")));
    EXPECT_TRUE(message->reactions.empty());
}

TEST_F(ChatVOTest, anEditKeepsSenderAndTime)
{
    const auto group = chat(
        R"({"uid":"c1","type":"group","message":{"id":7,"text":"hi","created":1700000002,"user_uid":"a","usePlainText":1}})");
    group->setMessages(page(7, 6));
    // The edit carries no sender and no time. It changes the loaded message, which is handed back,
    // and the separate last message, and both must keep what the edit does not mention.
    EXPECT_EQ(group->updateMessage(object(R"({"chatUID":"c1","id":7,"text":"ho"})")), group->messages()[1]);
    EXPECT_EQ(group->message(), "ho");
    EXPECT_EQ(group->messageWriterUID(), "a");
    EXPECT_EQ(group->getTime(), 1700000002000);
    EXPECT_EQ(texts(*group), "6 ho");
}

TEST_F(ChatVOTest, theServersMessageReplacesItsCopy)
{
    const auto group = chat(R"({"type":"group"})");
    // The negative id marks the own copy of a message that the server has not numbered yet.
    group->setMessages(list(R"([{"id":-1700,"text":"hi"}])"));
    group->messages()[0]->stiking = ChatMessageVO::STICKING_NO; // by the phone's clock
    EXPECT_FALSE(group->updateMessage(object(R"({"id":-1700,"mid":1700,"text":"hi"})"), true));
    // The "mid" 1700 leads to the copy with id -1700, which then gets the server's id 8. An update
    // that still has the negative id, as above, replaces nothing.
    EXPECT_TRUE(group->updateMessage(object(R"({"id":8,"mid":1700,"text":"hi"})"), true));
    EXPECT_EQ(group->messages()[0]->id(), 8);
    // The mark rested on the phone's time, so it must be worked out again from the server's.
    EXPECT_EQ(group->messages()[0]->stiking, ChatMessageVO::STICKING_NOT_DEFINED);

    const auto company = chat(R"({"type":"company","pointID":113})");
    company->setMessages({});
    EXPECT_FALSE(company->updateMessage(object(R"({"id":8,"mid":"0","text":"hi"})"))) << "the greeting is no copy";
}

TEST_F(ChatVOTest, whatIsDeletedLeavesTheList)
{
    const auto group = chat(R"({"type":"group"})");
    group->setMessages(page(7, 6));
    // With true as the second argument the message counts as unread.
    group->setNewUreadedMessage(page(7, 7)[0].toObject(), true);
    EXPECT_EQ(group->unreaded(), 1);
    group->deleteMessage(7);
    // The message above the deleted one becomes the last. After 6 is gone too, there is none and
    // the text is empty.
    EXPECT_EQ(group->messageID(), 6);
    group->deleteMessage(6);
    EXPECT_EQ(group->message(), "");
}

TEST_F(ChatVOTest, whatStoodBelowADeletedMessageFindsItsPlaceAnew)
{
    const auto group = chat(R"({"type":"group"})");
    group->setMessages(page(8, 6));
    for (const auto& message : group->messages())
        message->stiking = ChatMessageVO::STICKING_YES;
    group->deleteMessage(6);
    // 7 stood below the deleted 6, so whether it sticks is open again. 8 still has 7 above it and
    // keeps its mark.
    EXPECT_EQ(group->getMessageById(7)->stiking, ChatMessageVO::STICKING_NOT_DEFINED);
    EXPECT_EQ(group->getMessageById(8)->stiking, ChatMessageVO::STICKING_YES);
}

TEST_F(ChatVOTest, aNewPinOpensTheLastMessage)
{
    const auto group = chat(R"({"type":"group"})");
    group->updateSecurityKey(key);
    const QString locked = '!' + Crypter::crypt(Crypter::cryptAES("secret", "abcdef"), key);
    group->setNewUreadedMessage({{"id", 7}, {"text", locked}}, true);
    // The order matters: the right PIN comes after a wrong one and must still open the message, so
    // setPin() has to allow a fresh attempt.
    for (const auto& [pin, text] :
        {std::pair {"----", "Crypted message."}, {"wrong", "Crypted message."}, {"abcdef", "secret"}}) {
        group->setPin(pin);
        EXPECT_EQ(group->message(), text) << pin;
    }
}

TEST_F(ChatVOTest, knowsHowFarTheOthersRead)
{
    const auto group = chat(R"({"type":"group"})");
    EXPECT_TRUE(group->getMsgStatusCode(5).isNull());
    EXPECT_TRUE(group->addStat(list(R"([{"uid":"me","lastID":1}])")));
    // The own user has read up to 1, yet message 5 counts as read: the own position is left out,
    // and there is nobody else to wait for.
    EXPECT_EQ(group->getMsgStatusCode(5), "statusRead");
    EXPECT_FALSE(group->addStat(list(R"([{"uid":"a","lastID":4,"dlvID":5}])"))) << "a new member is no news";
    // a has read up to 4, so message 5 is sent but not read.
    EXPECT_EQ(group->getMsgStatusCode(5), "statusSent");
    // A position lower than the known 4 is outdated and must not move the mark back.
    EXPECT_FALSE(group->addStat(list(R"([{"uid":"a","lastID":3}])")));
    EXPECT_TRUE(group->addStat(list(R"([{"uid":"a","lastID":5}])")));
    EXPECT_EQ(group->getMsgStatusCode(5), "statusRead");
    // Negative ids have not reached the server, so the members' positions do not matter.
    EXPECT_EQ(group->getMsgStatusCode(-5), "statusSending");
    group->addStat(list(R"([{"uid":"b"}])"));
    EXPECT_TRUE(group->addStat(list(R"([{"uid":"b","lastID":2}])"))) << "who had read nothing yet";
    // A message counts as read when all the others have read it: a is at 5, but b is at 2.
    EXPECT_EQ(group->getMsgStatusCode(5), "statusSent");
    // This is the furthest that one of the others has read, so 5 by a, although b is behind.
    EXPECT_EQ(group->getLastReadMessageId(), 5);
    EXPECT_EQ(group->getLastSentMessageId(), 5);
}

TEST_F(ChatVOTest, aCompanyGreetsInAnEmptyChat)
{
    const auto company = chat(R"({"type":"company","title":"Support","pointID":113})");
    // The greeting speaks in the company's name, so the chat's title is its sender.
    EXPECT_EQ(company->messageVO()->name(), "Support");
    EXPECT_FALSE(company->message().isEmpty());
    company->setMessages({});
    EXPECT_EQ(company->messages().size(), 1u);
    company->addMessages(page(6, 5));
    // The greeting's wording may change, so just the end of the joined texts is compared.
    EXPECT_EQ(texts(*company).right(3), "5 6");
}

// Adds an anonymous question by anna, with a tip, and the chat about it. The tests call
// setQuestion() themselves, because what was loaded before or after it makes a difference.
class ChatOfQuestionTest : public ChatVOTest {
protected:
    std::shared_ptr<QuestionVO> question = make<QuestionVO>(object(
        R"({"uid":"q","ctime":100,"anonymous":1,"type":"public","user":{"uid":"anna","name":"Anna"},"tips":{"amount":5,"currency":"usd"},"text":"~#$bkw#2d~UPD:1700000000:","unread":["c1"]})"));
    std::shared_ptr<ChatVO> m_chat
        = chat(R"({"uid":"c1","type":"que","qUID":"q","ownerID":"anna","users":[{"uid":"me"},{"uid":"anna"}]})");
};

TEST_F(ChatOfQuestionTest, beginsWithTheQuestion)
{
    m_chat->setMessages(page(2, 1));
    EXPECT_TRUE(m_chat->setQuestion(question));
    // The question gives four rows, two without text and two with an action. They go before the
    // messages 1 and 2, although those were loaded first.
    EXPECT_EQ(texts(*m_chat), "  action action 1 2");
    EXPECT_TRUE(m_chat->getUser("anna")->secretMode());

    const auto row = m_chat->getEuroActionMessageVO();
    EXPECT_EQ(row, m_chat->messages()[2]);
    EXPECT_TRUE(std::dynamic_pointer_cast<CallGetEuroAction>(row->action));
    // The amount and the currency of the tip, with "usd" in capitals.
    EXPECT_EQ(std::dynamic_pointer_cast<Entry>(row->action->getAdditionalData())->value, "5 USD");

    EXPECT_TRUE(m_chat->setQuestion(question));
    m_chat->addMessages(page(0, 0));
    // Four rows and the messages 0, 1 and 2. Setting the question again must not add its rows
    // twice.
    EXPECT_EQ(m_chat->messages().size(), 7u);
    question.reset();
    // The chat does not keep the question alive, so callers must expect none once its owner has
    // let it go.
    EXPECT_FALSE(m_chat->getQuestion());
}

TEST_F(ChatOfQuestionTest, whoAsksInSecretStaysSoWhenTheChatIsListedAnew)
{
    m_chat->setQuestion(question);
    EXPECT_EQ(m_chat->title(), "Secret chat");
    // The new object names Anna and says nothing of the question or of her being anonymous. Taking
    // it as it is would reveal who asked.
    m_chat->setData(
        object(R"({"uid":"c1","type":"que","ownerID":"anna","users":[{"uid":"me"},{"uid":"anna","name":"Anna"}]})"));
    EXPECT_EQ(m_chat->title(), "Secret chat");
    EXPECT_EQ(m_chat->avatarURL(), "###secret");
}

TEST_F(ChatOfQuestionTest, noPartOfTheQuestionIsLeftAsTheLastMessage)
{
    m_chat->setMessages(page(1, 1));
    m_chat->setNewUreadedMessage(page(1, 1)[0].toObject(), false);
    m_chat->setQuestion(question);
    // With message 1 gone, the rows of the question are all that is left in the list, and none of
    // them may move up as the last message.
    m_chat->deleteMessage(1);
    EXPECT_FALSE(m_chat->messageVO());
}

TEST_F(ChatOfQuestionTest, rowsAreNoAnswer)
{
    m_chat->setQuestion(question);
    EXPECT_TRUE(m_chat->setQuestion(question));
    EXPECT_EQ(m_chat->messages().size(), 4u);
    // A message still being sent has a negative id and is no answer yet.
    m_chat->setNewUreadedMessage({{"id", -5}, {"text", "hi"}}, false);
    m_chat->setMessages({});
    EXPECT_FALSE(m_chat->hasAnswer());
    m_chat->setNewUreadedMessage({{"id", 5}, {"text", "hi"}}, false);
    // The list is emptied, so the answer has to be known from the last message, whose id 5 was
    // given by the server.
    m_chat->disposeMessages();
    m_chat->setMessages({});
    EXPECT_TRUE(m_chat->hasAnswer()) << "though it is not loaded";
}
