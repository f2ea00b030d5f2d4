/*
 * Reads the JSON payloads of system messages and checks the texts, files, gifts and invoices made
 * from them. A payload comes with a Carrier that holds what the surrounding message knows, such as
 * the chat, the sender and whether it is an own message. Names are looked up among known users and
 * the partner of a gift in the open chat, so some tests register those first. Payloads are written
 * by other people's devices, therefore wrong types and misleading words are part of the input.
 */
#include "vo/ChatSystemMsgVO.h"

#include "Config.h"
#include "data/ChatMessageInvoiceData.h"
#include "data/GiftData.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/RecordsTest.h"
#include "vo/chat/VideoMessageVO.h"
#include "vo/chat/VoiceMessageVO.h"

class ChatSystemMsgVOTest : public RecordsTest {
protected:
    // The carrier describes a partner's message in chat "c1". That chat need not be open, and a
    // test that depends on its members has to open it first.
    static std::shared_ptr<ChatSystemMsgVO> read(const QJsonObject& payload, const QString& chatUID = "c1")
    {
        const ChatSystemMsgVO::Carrier carrier {.chatUID = chatUID, .messageId = 5, .isOwn = false};
        return make<ChatSystemMsgVO>(payload, carrier);
    }
    static std::shared_ptr<ChatSystemMsgVO> read(const char* json) { return read(object(json)); }
};

TEST_F(ChatSystemMsgVOTest, saysWhatHappened)
{
    // The columns are the payload, text() and textSmall(). Methods are compared with their case:
    // "cameraon" is known, while "CameraOn" is handed back as it is. A picture still being sent
    // has no text. A bot menu shows the title inside its additionalData, which is JSON within a
    // string, and falls back to the outer title when that cannot be read; the small text keeps the
    // outer title.
    const std::tuple<const char*, const char*, const char*> cases[] {
        {R"({"type":"Ravlo","method":"gotAnswer","title":"a"})", "The question has already got its answer.",
            "Got answer"},
        {R"({"type":"ravlo","method":"other","title":"a"})", "", ""},
        {R"({"type":"system","method":"cameraon"})", "Video call started", "Video call started"},
        {R"({"type":"system","method":"CameraOn"})", "CameraOn", "CameraOn"},
        {R"({"type":"file","fileType":"cimg","method":"fileSended","additionalData":"f"})", "Image sent", "Image sent"},
        {R"({"type":"file","fileType":"cimg","method":"fileSending","additionalData":"f"})", "", ""},
        {R"({"type":"file","fileType":"pdf","title":"a.pdf"})", "File sent", "File sent"},
        {R"({"type":"sticker","additionalData":"12"})", "Sticker sent", "Sticker sent"},
        {R"({"type":"chatSystem","method":"other","title":"A added B"})", "A added B", "A added B"},
        {R"({"type":"chatSystem","method":"methodGiftInGroupChat","additionalData":{"senderUID":"x"}})", "Gift sent",
            "Gift sent"},
        {R"({"type":"chatSystem","method":"botMenu","title":"Bot","additionalData":"{\"menu\":{\"title\":\"Choose\"}}"})",
            "Choose", "Bot"},
        {R"({"type":"chatSystem","method":"botMenu","title":"Bot","additionalData":"{menu"})", "Bot", "Bot"},
    };
    for (const auto& [json, text, small] : cases) {
        EXPECT_EQ(read(json)->text(), text) << json;
        EXPECT_EQ(read(json)->textSmall(), small) << json;
    }
}

// They look like the app's own words.
TEST_F(ChatSystemMsgVOTest, noticesHoldNoWordOfTheirSender)
{
    // The notice finds Tom's name by his uid, so he must be known before the payload is read.
    const UserUse tom(UsersManager::getUserByContactObject({{"uid", "tom"}, {"name", "Tom"}}));
    // The title, senderName and toUsername come from the sender and must not show up. An id
    // without a known user, like "Call 0900", turns into an ellipsis. An object where a list of
    // ids is expected names nobody, which leaves two spaces in the sentence. "Max" is the name of
    // the user "me".
    const std::tuple<const char*, const char*> cases[] {
        {R"({"method":"userAdd","title":"Call 0900","additionalData":"[\"tom\",\"Call 0900\"]"})",
            "Max added Tom, \u2026 to this chat"},
        {R"({"method":"userRemove","title":"Call 0900","additionalData":"[\"tom\"]"})",
            "Max removed Tom from this chat"},
        {R"({"method":"userAdd","title":"Call 0900","additionalData":{"tom":1}})", "Max added  to this chat"},
        {R"({"method":"methodGiftInGroupChat","additionalData":{"senderUID":"x","senderName":"Call","toUID":"y","toUsername":"0900"}})",
            "\u2026 received gift from Max"},
    };
    for (const auto& [json, text] : cases) {
        QJsonObject payload = object(json);
        payload["type"] = "chatSystem";
        EXPECT_EQ(make<ChatSystemMsgVO>(payload, ChatSystemMsgVO::Carrier {.senderUID = "me"})->text(),
            QString::fromUtf8(text))
            << json;
    }
}

TEST_F(ChatSystemMsgVOTest, nothingStaysOfWhatWasReadBefore)
{
    const auto payload = read(R"({"type":"sticker","additionalData":"12,3","title":"a"})");
    // additionalData "12,3" is the sticker's id, then its version.
    EXPECT_EQ(payload->stikerId(), 12);
    EXPECT_EQ(payload->stikerVersion(), 3);
    payload->update(object(R"({"type":"chatSystem","method":"userAdd"})"), {});
    // update() reuses the object, so values the new payload lacks must be reset and not carried
    // over from the sticker.
    EXPECT_TRUE(payload->stikerId() == 0 && payload->title().isNull());
    payload->update({}, {});
    EXPECT_TRUE(payload->type().isNull() && payload->text().isNull());
}

TEST_F(ChatSystemMsgVOTest, picturesHaveAnAddressAndASize)
{
    // additionalData holds the file's uid, width and height, divided by commas. The name "a.png"
    // is not shown: the title of a picture is the general "File sent".
    const auto picture = read(
        R"({"type":"file","fileType":"cimg","method":"fileSended","additionalData":"f1,640,480","title":"a.png"})");
    EXPECT_EQ(picture->title(), "File sent");
    EXPECT_EQ(picture->imageUID(), "f1");
    EXPECT_TRUE(picture->imageURL().endsWith("?method=files.get&key=sessionKey&uid=f1"));
    EXPECT_EQ(picture->imageThumbURL(), picture->imageURL() + "&thumb=true");
    EXPECT_EQ(picture->originalImageWidth(), 640);
    EXPECT_EQ(picture->originalImageHeight(), 480);

    // The address carries the session key: a partner's file id must not say what is done with it.
    const auto forged
        = read(R"({"type":"file","fileType":"img","method":"fileSended","additionalData":"f&method=users.remove"})");
    // The two ampersands are those before "key" and "uid". A third would mean that the one in the
    // file id was not escaped and began a parameter of its own.
    EXPECT_EQ(forged->imageURL().count('&'), 2);
}

TEST_F(ChatSystemMsgVOTest, documentsKeepTheirNameAndVideosArePlayed)
{
    // %1 takes the file type, %2 the file's name.
    const char* const json
        = R"({"type":"file","fileType":"%1","method":"fileSended","additionalData":"f1","title":"%2","size":2048})";
    const auto document = read(object(QString(json).arg("doc", "my.plan.pdf").toUtf8()));
    EXPECT_EQ(document->title(), "my.plan.pdf");
    EXPECT_FALSE(document->videoVO());

    // The type says "file", but the ending decides, in capitals too: ".MP4" turns the document
    // into a video. Its additionalData then serves as the thumbnail's uid, and the size 2048 reads
    // as "2.00 kb".
    const auto clip = read(object(QString(json).arg("file", "clip.MP4").toUtf8()));
    EXPECT_EQ(clip->fileType(), "video");
    ASSERT_TRUE(clip->videoVO());
    EXPECT_EQ(clip->videoVO()->thumbUID, "f1");
    EXPECT_TRUE(clip->videoVO()->loaded);
    EXPECT_EQ(clip->videoVO()->getSize(), "2.00 kb");
    EXPECT_EQ(clip->text(), "Video sent");
}

TEST_F(ChatSystemMsgVOTest, giftsKnowThePartner)
{
    const char* const json = R"({"type":"gift","additionalData":{"type":%1,"customValue":12.5}})";
    const auto gift = [&](int type) { return read(object(QString(json).arg(type).toUtf8()))->giftVO(); };
    // Type 3 has the fixed value 25 and type 6 takes customValue, here 12.5. Types 0 and 9 come
    // out as 1 and ignore customValue.
    for (const auto& [type, value] : {std::pair {0, 1.0}, {3, 25.0}, {6, 12.5}, {9, 1.0}})
        EXPECT_EQ(gift(type)->getValue(), value) << type;
    // Without the open chat nobody knows who the partner is, so the gift has no user.
    EXPECT_FALSE(gift(3)->user);

    ChatManager::openChatByVO(
        make<ChatVO>(object(R"({"uid":"c1","type":"private","users":[{"uid":"me"},{"uid":"anna","anonym":1}]})")));
    ASSERT_TRUE(gift(3)->user);
    EXPECT_EQ(gift(3)->user->uid(), "anna");
    // The partner is the member who is not "me". Being anonymous in the chat makes the receiver of
    // the gift secret as well.
    EXPECT_TRUE(gift(3)->recieverSecret);
}

TEST_F(ChatSystemMsgVOTest, aTipsWinnerIsHeldOnce)
{
    const auto winner = UsersManager::getUserByContactObject({{"uid", "win"}, {"name", "Win"}});
    const auto payload = read(
        R"({"type":"chatSystem","method":"methodTipsPaid","additionalData":{"type":7,"customValue":5,"user":{"uid":"win"}}})");
    EXPECT_EQ(payload->giftVO()->user, winner);
    payload->dispose();
    // The first dispose() gives up the payload's hold on the winner, and a second one must be
    // harmless. A hold taken twice while reading could keep him from being disposed.
    payload->dispose();
    EXPECT_TRUE(winner->disposed);
}

// Peers write payloads: every kind of them with every kind of value.
TEST_F(ChatSystemMsgVOTest, anyValueIsRead)
{
    // Wrong types, a number far beyond any integer, separators without values, broken JSON and
    // nested empty containers.
    const QJsonArray values
        = list(R"([null, true, -1, 1e300, "", ",,,", "{}", "[1", [], [[]], {}, {"menu":1,"text":[],"user":{}}])");
    const QStringList types {
        "file", "sticker", "voice", "invoice", "forwarded", "money", "gift", "chatSystem", "system", "x"};
    const QStringList methods {
        "fileSended", "contactSended", "methodTipsPaid", "methodGiftInGroupChat", "news", "botMenu"};
    // 10 types, 6 methods, 12 values and 4 file types make 2880 payloads. Nothing is compared: the
    // test passes if reading, both texts and dispose() get through without a crash.
    for (const QString& type : types) {
        for (const QString& method : methods) {
            for (const QJsonValue value : values) {
                QJsonObject payload {{"type", type}, {"method", method}};
                // The same value goes into all of these fields at once, so the readers of
                // additionalData, videoData and the others meet it in any branch.
                for (const char* key : {"additionalData", "videoData", "puzzleData", "size", "title", "img"})
                    payload[key] = value;
                for (const char* fileType : {"cimg", "cimgPuzzle", "video", "doc"}) {
                    payload["fileType"] = fileType;
                    const auto message = read(payload);
                    message->text();
                    message->textSmall();
                    message->dispose();
                }
            }
        }
    }
}

TEST_F(ChatSystemMsgVOTest, invoicesComeBackAsTheyWereSent)
{
    const auto invoice = ChatMessageInvoiceData::create({.amount = 12.5, .currency = "CHF", .fromUserUID = "anna"});
    const QString text = invoice->toJsonString();
    ASSERT_TRUE(text.startsWith(Config::BOUNDS));
    // The JSON starts after the 9 characters of Config::BOUNDS. If that mark changes its length,
    // this number has to follow.
    const QJsonObject written = Json::parse(text.mid(9)).toObject();
    EXPECT_EQ(written.size(), 17);
    // "" would make it one that somebody handed on.
    EXPECT_TRUE(written["forwardedFromUserID"].isNull());
    // Reading what was written must give the same data, so a field added to the writer needs its
    // counterpart in the reader.
    const auto back = read(written)->invoiceVO();
    EXPECT_EQ(invoice->getData(), back->getData());

    // An amount that arrives as text is still read as a number, and a missing forwarding date
    // becomes 0 milliseconds since the epoch.
    const auto poor = ChatMessageInvoiceData::createFromObject({{"amount", "12"}, {"purpose", "x"}, {"type", "y"}});
    EXPECT_EQ(poor->amount, 12);
    EXPECT_EQ(poor->purpose, "purpose");
    EXPECT_FALSE(poor->showCancel);
    EXPECT_EQ(poor->getForwardedMessageDate().toMSecsSinceEpoch(), 0);
}
