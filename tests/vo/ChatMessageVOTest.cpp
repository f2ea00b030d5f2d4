/*
 * Feeds chat messages with raw JSON and checks what a reader gets to see: the text after
 * decryption, links, likes, system payloads, sticking and the sender's picture. Most tests go
 * through plain(), which builds a message and runs decrypt() before the result is read. A payload
 * is JSON behind the marker, and who sent it decides how much of it is believed. Much of the input
 * is malformed on purpose, since message content comes from other users.
 */
#include "vo/ChatMessageVO.h"

#include "support/workOf.h"
#include "sys/crypter/Crypter.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/RecordsTest.h"
#include "vo/chat/ChatMessagesStickingManager.h"
#include "vo/chat/LinkVO.h"
#include "vo/chat/NewsMessageVO.h"
#include "vo/chat/VideoMessageVO.h"

namespace {
const QString key = "Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU";
const QString marker = ".&70o}.?F";
}

class ChatMessageVOTest : public RecordsTest {
protected:
    // The text is not encrypted, but it still has to pass decrypt() before text, links or payload
    // are read. The sender matters: "me" is the own user, whose payloads may name local files.
    static std::shared_ptr<ChatMessageVO> plain(const QString& text, const QString& sender = "anna")
    {
        const auto message = make<ChatMessageVO>(
            QJsonObject {{"id", 5}, {"text", text}, {"user_uid", sender}, {"usePlainText", false}});
        message->decrypt(key);
        return message;
    }

    static QStringList linksIn(const QString& text)
    {
        QStringList links;
        for (const auto& link : plain(text)->linksArray())
            links += link->shortLink;
        return links;
    }
};

TEST_F(ChatMessageVOTest, marksInFrontAreNoText)
{
    // A leading "|" is dropped for negative ids and kept for positive ones. "#07INVOICE" is
    // dropped at the front for both, but stays inside a text. With id -5, "|#07INVOICEabc" loses
    // both and becomes "abc".
    const std::tuple<int, const char*, const char*> cases[] {{-5, "|abc", "abc"}, {5, "|abc", "|abc"},
        {5, "#07INVOICEabc", "abc"}, {-5, "|#07INVOICEabc", "abc"}, {5, "see #07INVOICE", "see #07INVOICE"}};
    for (const auto& [id, text, received] : cases)
        EXPECT_EQ(make<ChatMessageVO>(QJsonObject {{"id", id}, {"text", text}})->originalText(), received) << text;
}

// Forwarding sends a copy, and the message above a deleted one becomes the chat's last from its raw form.
TEST_F(ChatMessageVOTest, copiesHaveTheCorrectedText)
{
    const auto message = plain("Pay 100");
    message->updateText("Pay 10");
    EXPECT_EQ(message->getClone()->originalText(), "Pay 10");
    message->setStatus("deleted");
    EXPECT_EQ(message->getClone()->status(), "deleted");
}

TEST_F(ChatMessageVOTest, aTextBehindAPinWaitsForTheRightOne)
{
    // Two layers: the PIN encrypts the inner text, the chat key the outer one. The leading "!"
    // marks the result as encrypted.
    const QString locked = '!' + Crypter::crypt(Crypter::cryptAES("secret", "abcdef"), key);
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"text", locked}});
    // "----" means that no PIN was entered, so the message stays closed and reports that it needs
    // one.
    message->decrypt(key, "----");
    EXPECT_TRUE(message->crypted() && message->paranoic());
    // One wrong PIN uses up the attempt. Even the right one is then ignored until setPin() allows
    // another try.
    message->decrypt(key, "wrong");
    message->decrypt(key, "abcdef");
    EXPECT_TRUE(message->crypted()) << "tried again without a new PIN";
    message->setPin();
    message->decrypt(key, "abcdef");
    EXPECT_EQ(message->text(), "secret");
    // This also holds for a message already open: after setPin(), a wrong PIN leaves no readable
    // text behind.
    message->setPin();
    message->decrypt(key, "wrong");
    EXPECT_EQ(message->text(), "");
    // Other data under a new id must clear the used attempt, or the right PIN would not be tried.
    message->setData({{"id", 6}, {"text", locked}});
    message->decrypt(key, "abcdef");
    EXPECT_EQ(message->text(), "secret") << "the other message's wrong PIN counted";
}

TEST_F(ChatMessageVOTest, findsWhatOpensAsAPage)
{
    const std::pair<const char*, QStringList> cases[] {
        {"no link: and/or, a.b, 1/2, http://", {}},
        {"see www.bank.ch, or (http://en.org/A_(b)) or \"HTTPS://x.io/?a=1&b=2\".",
            {"http://www.bank.ch", "http://en.org/A_(b)", "HTTPS://x.io/?a=1&b=2"}},
        {"example.com/x and www2.example.com", {"http://example.com/x", "http://www2.example.com"}},
        {"Anna.b@bank.ch or a_b+c@mail.bank.online, B@Bank.ch, @x.ch",
            {"mailto:Anna.b@bank.ch", "mailto:a_b+c@mail.bank.online", "mailto:B@Bank.ch"}},
        {"http://user@host.ch/a then b@c.de", {"http://user@host.ch/a", "mailto:b@c.de"}},
        {"<a href=\"file:///etc/passwd\">tap</a> <a href='tel:1'>b</a>", {}},
        {"\u202Ehttp://evil.ch/hc.knab//:ptth", {}},
        {"javascript:alert(1) intent://scan/ http://!!!!!!!!!!!!!!!!!!!!!!!!!!!!!! www.a.ch", {"http://www.a.ch"}},
    };
    for (const auto& [text, links] : cases)
        EXPECT_EQ(linksIn(text).join(' '), links.join(' ')) << text;
    // The link ends before the quote and the tag, so neither can reach the HTML. An ampersand
    // inside an address is escaped.
    EXPECT_EQ(plain("www.a.ch/'<b>&x")->linksArray()[0]->fullLink(),
        "<a target='_blank' href=\"http://www.a.ch/\"><u>www.a.ch/</u></a>");
    EXPECT_TRUE(plain("www.a.ch?a&b")->linksArray()[0]->fullLink().contains("a&amp;b"));
}

TEST_F(ChatMessageVOTest, noTextKeepsTheSearchForLinksBusy)
{
    for (const char* piece : {"www.(", "http://a(", "!", "a@", "a.b", "a.", "http://a ", "((", "www.(a)", "a@b.c/"}) {
        // About 100000 characters in which a match begins, or nearly begins, over and over. A
        // search that ran through the rest of the text from every such place would take quadratic
        // time and exceed the limit.
        const QString text = QString("http://") + QString(piece).repeated(100000 / int(strlen(piece)));
        EXPECT_LT(workOf([&] { LinkVO::find(text); }), 0.3) << piece;
    }
}

TEST_F(ChatMessageVOTest, countedLikesAreNobodysButTheOwn)
{
    // The own like is part of the count and comes first: {"like":3,"mine":1} gives "me" and two
    // entries without a uid. Zero, negative and 4000000000, which is beyond a 32-bit int, give
    // none. 2000000000 is cut to 10000, because every counted like becomes an entry in the list.
    const std::tuple<const char*, size_t, const char*> cases[] {{R"({"like":3,"mine":1})", 3, "me"},
        {R"({"like":2,"mine":null})", 2, ""}, {R"({"like":0,"mine":1})", 0, ""}, {R"({"like":-4})", 0, ""},
        {R"({"like":4000000000})", 0, ""}, {R"({"like":2000000000})", 10000, ""}, {"like", 0, ""}};
    for (const auto& [reaction, count, first] : cases) {
        const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"reaction", reaction}});
        ASSERT_EQ(message->reactions.size(), count) << reaction;
        EXPECT_EQ(count ? message->reactions[0].userUID : "", first) << reaction;
    }
    const auto message = make<ChatMessageVO>(QJsonObject {{"id", 5}, {"reaction", R"({"like":2,"mine":1})"}});
    // No entry carries anna's uid, so a nameless one has to go and not the own like.
    message->removeReaction(ChatMessageReaction({{"userUID", "anna"}}));
    ASSERT_EQ(message->reactions.size(), 1u);
    EXPECT_EQ(message->reactions[0].userUID, "me");
}

// Whoever could name a file of this device in a message would get it sent to him by a tap on "Send again".
TEST_F(ChatMessageVOTest, onlyOwnMessagesNameFilesOfTheDevice)
{
    const QString video = marker
        + R"({"type":"file","method":"fileSending","fileType":"video","additionalData":"thumb","videoData":{"localResource":"/keys","loaded":false}})";
    EXPECT_EQ(plain(video, "me")->systemMessageVO()->videoVO()->localResource, "/keys");
    EXPECT_TRUE(plain(video, "anna")->systemMessageVO()->videoVO()->localResource.isNull());

    // The inner message claims to be from "me", but that is just text in a payload. It gets no
    // local file even though the outer message really is an own one.
    const QJsonObject inner {{"text", video}, {"user_uid", "me"}, {"usePlainText", true}};
    const auto outer
        = plain(marker + Json::write(QJsonObject {{"type", "forwarded"}, {"additionalData", inner}}), "me");
    const auto forwarded = outer->systemMessageVO()->forwardVO();
    forwarded->decrypt(key);
    EXPECT_TRUE(forwarded->systemMessageVO()->videoVO()->localResource.isNull());
}

TEST_F(ChatMessageVOTest, newsOpenOnlyPages)
{
    for (const auto& [address, link] :
        {std::pair {"https://bank.ch/a", "https://bank.ch/a"}, {"file:///keys", ""}, {"intent://scan", ""}}) {
        const QJsonObject news {{"type", "chatSystem"}, {"method", "news"}, {"url", address}};
        EXPECT_EQ(plain(marker + Json::write(news))->systemMessageVO()->newsVO()->link, link);
    }
}

TEST_F(ChatMessageVOTest, damagedPayloadsStayText)
{
    // JSON that breaks off cannot be read as a payload, so the message keeps its raw text and
    // counts as ordinary text.
    EXPECT_EQ(plain(marker + "{\"type\":")->text(), marker + "{\"type\":");
    EXPECT_EQ(plain(marker + "{\"type\":")->typeEnum(), "text");
}

TEST_F(ChatMessageVOTest, textsOfOneSenderStickForAQuarterOfAnHour)
{
    const auto at = [](double created, const char* sender = "anna", const char* text = "a") {
        const auto message = make<ChatMessageVO>(
            QJsonObject {{"created", created}, {"user_uid", sender}, {"text", text}, {"usePlainText", 1}});
        message->decrypt(key);
        return message;
    };
    // Times are in seconds and the message above is from 1000: at 1899 the gap is 899 and the text
    // sticks, at 1900 it is 900 and does not. Another sender or a sticker breaks the row whatever
    // the time.
    const std::pair<std::shared_ptr<ChatMessageVO>, bool> cases[] {{at(1899), true}, {at(1900), false},
        {at(1001, "bert"), false}, {at(1001, "anna", R"(.&70o}.?F{"type":"sticker"})"), false}};
    for (const auto& [message, sticks] : cases) {
        ChatMessagesStickingManager::updateMessagesStickingByIndex(*message, *at(1000));
        EXPECT_EQ(message->stiking, sticks ? ChatMessageVO::STICKING_YES : ChatMessageVO::STICKING_NO);
    }
}

TEST_F(ChatMessageVOTest, whoWritesInSecretShowsNoPicture)
{
    const auto message = make<ChatMessageVO>(
        QJsonObject {{"user_uid", "anna"}, {"chat_uid", "c1"}, {"user_avatar", "https://pictures.example/anna.jpg"}});
    EXPECT_EQ(message->avatarForChat(), "https://pictures.example/anna.jpg");
    ChatManager::openChatByVO(
        make<ChatVO>(object(R"({"uid":"c1","type":"group","users":[{"uid":"anna","anonym":1}]})")));
    // The same message now answers differently: the picture depends on whether the sender is
    // anonymous in the open chat, so it must not be fixed when the message is built.
    EXPECT_EQ(message->avatarForChat(), "###secret");
}
