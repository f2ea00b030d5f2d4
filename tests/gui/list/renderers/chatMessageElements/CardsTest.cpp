/*
 * Checks single message elements: which zones they offer in which state, what they show, and that
 * extreme texts do not slow them down. zonesOf() picks the look by the type of the message, draws
 * it into a new m_element and collects its zones, all without the stage. Tests that look at texts
 * or pixels then add m_element to the stage and let frames pass. Those that draw several in turn
 * take it off again, because the next zonesOf() replaces it and the old one would remain in view.
 */
#include "data/ChatSystemMessageData.h"
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"
#include "gui/list/renderers/chatMessageElements/MessageElementTest.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "support/workOf.h"
#include "sys/auth/AuthState.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"

#include <QImage>

using namespace Qt::StringLiterals;

class CardsTest : public MessageElementTest {
protected:
    CardsTest() { AuthState::get().uid = "me"; }

    // The zones depend on the layout, so draw() has to come before updateHitzones().
    std::vector<HitZoneData> zonesOf(const std::shared_ptr<ChatMessageVO>& message)
    {
        m_element = lookOf(messageTypeOf(*message)).make();
        m_element->draw(message, maxWidth, nullptr);
        std::vector<HitZoneData> zones;
        m_element->updateHitzones(zones);
        return zones;
    }
    // The types are joined in the order of the zones, so an expected string fixes their order too.
    // No zones give an empty string.
    static QString typesOf(const std::vector<HitZoneData>& zones)
    {
        QStringList types;
        for (const HitZoneData& zone : zones)
            types += zone.type;
        return types.join(' ');
    }

    std::shared_ptr<IMessageRenderer> m_element {};
};

TEST_F(CardsTest, anInvoiceOffersWhatItsReaderMayDo)
{
    struct Case {
        int status;
        const char *from, *to;
        bool showCancel;
        const char* zones;
    };
    // Status 0 is open: the one who asks for the money may only cancel, and anybody else may
    // accept or reject, even if it is addressed to bob. Without showCancel both the cancelling and
    // the rejecting are gone. Status 3 lets all but the asker try again, and 1 and 2 offer
    // nothing.
    for (const auto& [status, from, to, showCancel, zones] :
        {Case {0, "anna", "me", true, "invoiceAccept invoiceReject"}, {0, "anna", "me", false, "invoiceAccept"},
            {0, "me", "anna", true, "invoiceCancelled"}, {0, "me", "anna", false, ""},
            {0, "anna", "bob", true, "invoiceAccept invoiceReject"}, {1, "anna", "me", true, ""},
            {2, "anna", "me", true, ""}, {3, "anna", "me", true, "invoiceRetry"}, {3, "me", "anna", true, ""}}) {
        const auto invoice = message(QJsonObject {{"type", "invoice"}, {"amount", 10.5}, {"currency", "EUR"},
            {"fromUserUID", from}, {"fromUserName", from}, {"toUserUID", to}, {"toUserName", to}, {"status", status},
            {"showCancel", showCancel}});
        EXPECT_EQ(typesOf(zonesOf(invoice)), zones) << from << " to " << to << ", " << status;
    }
}

TEST_F(CardsTest, nobodyPaysHimselfWhenSomebodyElseForwardsHisInvoice)
{
    // Status 0 and 3 are those in which another reader could accept or retry. The asker is the
    // reader himself here, and that a third person forwarded the invoice must not change it.
    for (const auto& [status, zones] : {std::pair {0, ""}, {3, ""}}) {
        const auto invoice
            = message(QJsonObject {{"type", "invoice"}, {"amount", 10.5}, {"currency", "EUR"}, {"fromUserUID", "me"},
                {"toUserUID", "bob"}, {"forwardedFromUserID", "anna"}, {"status", status}, {"showCancel", false}});
        EXPECT_EQ(typesOf(zonesOf(invoice)), zones) << status;
    }
}

TEST_F(CardsTest, onlyASumCanBePaid)
{
    // An undefined value is not stored in a QJsonObject, so the last case is an invoice without an
    // amount. In each case accepting and retrying disappear, while rejecting stays possible.
    for (const QJsonValue& amount :
        {QJsonValue(-5), QJsonValue(0), QJsonValue("much"), QJsonValue(QJsonValue::Undefined)})
        for (const auto& [status, zones] : {std::pair {0, "invoiceReject"}, {3, ""}}) {
            const auto invoice = message(QJsonObject {{"type", "invoice"}, {"amount", amount}, {"currency", "EUR"},
                {"fromUserUID", "anna"}, {"toUserUID", "me"}, {"status", status}, {"showCancel", true}});
            EXPECT_EQ(typesOf(zonesOf(invoice)), zones) << Convert::toText(amount).toStdString() << ", " << status;
        }
}

// The other way around 91 EUR are 19, and a program is a picture.
TEST_F(CardsTest, noMarkOfDirectionTurnsWhatStandsOnACard)
{
    // The picture is copied and the element taken off the stage, so that the next one is drawn
    // alone and the two can be compared.
    const auto look = [this](const QJsonObject& payload) {
        zonesOf(message(payload));
        stage().addChild(m_element);
        frames();
        const QImage picture = stage().image().copy();
        m_element->removeFromParent();
        return picture;
    };
    const auto invoice = [](const QString& currency) {
        return QJsonObject {{"type", "invoice"}, {"amount", 91}, {"currency", currency}, {"fromUserUID", "anna"},
            {"fromUserName", "anna"}, {"toUserUID", "me"}, {"status", 0}};
    };
    const auto file = [](const QString& name) {
        return QJsonObject {{"type", "file"}, {"fileType", "file"}, {"method", "fileSended"}, {"title", name}};
    };
    // U+202E makes what follows it run from right to left, so "gnp.exe" would be read as
    // "exe.png". Pictures are compared because the texts alone do not tell in which order they are
    // drawn.
    EXPECT_EQ(look(invoice(u"EUR\u202E"_s)), look(invoice("EUR")));
    EXPECT_EQ(look(file(u"\u202Egnp.exe"_s)), look(file("gnp.exe")));
}

TEST_F(CardsTest, aWinnerIsNamedUnlessHeHides)
{
    // The phone knows "win" as Winnie, while the payload below calls the same uid "Call 0900". The
    // known name has to prevail, as anybody could write into the payload.
    const UserUse winner(UsersManager::getUserByContactObject({{"uid", "win"}, {"name", "Winnie"}}));
    for (const bool hides : {false, true}) {
        const auto tips = message(QJsonObject {{"type", "chatSystem"}, {"method", "methodTipsPaid"},
            {"additionalData",
                QJsonObject {{"type", 7}, {"customValue", 10}, {"currency", "USD"}, {"recieverSecret", hides},
                    {"user", QJsonObject {{"uid", "win"}, {"name", "Call 0900"}}}}}});
        EXPECT_EQ(typesOf(zonesOf(tips)), "showReactions");
        stage().addChild(m_element);
        frames();
        EXPECT_TRUE(sees("USD 10"));
        EXPECT_EQ(texts().join(' ').contains("Winnie"), !hides) << "as the phone knows her";
        // Hiding covers the face as well: the avatar gives way to a fixed word instead of leading
        // to the winner.
        EXPECT_EQ(tips->avatarForChat() == "###secret", hides);
        m_element->removeFromParent();
    }
}

TEST_F(CardsTest, eachButtonOfABotCarriesItsCommand)
{
    const auto menu = message(QJsonObject {{"type", "chatSystem"}, {"method", "botMenu"}, {"title", "Menu"},
        {"additionalData",
            R"({"menu":{"title":"Next?","items":[{"text":"Rates","action":"rates"},{"text":"Help","action":"help"}]}})"}});
    const auto zones = zonesOf(menu);
    ASSERT_EQ(zones.size(), 2u);
    EXPECT_EQ(zones[1].action, "help");
    // The second button begins where the first one ends, so no tap falls between them.
    EXPECT_EQ(zones[1].y, zones[0].y + zones[0].height);
    EXPECT_GT(zones[0].y, m_element->getCustomContentHeight()) << "face and tail stand at the bubble";
}

TEST_F(CardsTest, buttonsThatDoNotFitBeginARow)
{
    // Built by hand instead of from a payload, so that only the buttons fill the bubble.
    const auto message = make<ChatMessageVO>();
    message->systemMessage = make<ChatSystemMessageData>();
    for (const char* text : {"Yes", "No", "A rather long answer to this question"}) {
        const auto button = make<ButtonActionData>();
        button->text = text;
        message->systemMessage->addButton(button);
    }
    const auto zones = zonesOf(message);
    ASSERT_EQ(zones.size(), 3u);
    // "Yes" and "No" share a row. The third button does not fit beside them and goes below, and
    // its zone still carries its place among all buttons, counted from 0.
    EXPECT_EQ(zones[0].y, zones[1].y);
    EXPECT_GT(zones[2].y, zones[0].y);
    EXPECT_EQ(zones[2].type, "systemMessageIndex2");
}

namespace {
// The using declarations make these two members of the renderer public, so that tests can call
// them without drawing a card.
struct Card : ChatMessageRendererCard {
    using ChatMessageRendererCard::keepLines;
    using ChatMessageRendererCard::makeLine;
};
}

TEST_F(CardsTest, dotsStayWithinTheLastLine)
{
    // Adding the dots can itself push the text into a fourth line, which depends on where the line
    // breaks. So each width from 300 to 359 is tried.
    for (int width = 300; width < 360; ++width) {
        const auto text = Card::makeLine({.text = QStringLiteral("Hilli ").repeated(200), .wrapWidth = width});
        Card::keepLines(*text, 3, true);
        EXPECT_EQ(text->lineCount(), 3) << width;
        EXPECT_TRUE(text->text().endsWith("...")) << width;
    }
}

// Thousands of them have to go before the dots find room.
TEST_F(CardsTest, charactersWithoutWidthTakeNoTime)
{
    // Only the spaces, the 38 W and the 27 i are sure to take room. The other 4496 characters are
    // normally invisible, so removing one of them hardly ever shortens a line.
    const QString text = QString(30, ' ') + QString(584, u'\u180E') + QString(1073, u'\u00AD') + QString(38, 'W')
        + QString(1419, u'\u00AD') + QString(26, u'\u200D') + QString(27, 'i') + QString(1394, u'\u061C');
    for (int i = 0; i < 5; ++i) {
        const auto field = Card::makeLine({.wrapWidth = 300});
        // setText() is measured as well, so the first layout counts along with the shortening.
        // Each round has a new field and cannot profit from the one before.
        const double work = workOf([&] {
            field->setText(text);
            Card::keepLines(*field, 3, true);
        });
        EXPECT_LT(work, 0.4);
        EXPECT_LE(field->lineCount(), 3);
    }
}

TEST_F(CardsTest, noCurrencyHidesTheSumOfAnInvoice)
{
    // A line simply cut at its end could lose the sum behind such a currency, so the currency has
    // to give way instead.
    zonesOf(message(QJsonObject {{"type", "invoice"}, {"amount", 91}, {"currency", QString(500, 'I')}, {"status", 0}}));
    stage().addChild(m_element);
    frames();
    EXPECT_TRUE(texts().join(' ').contains("91")) << texts().join(' ').toStdString();
}

// One letter of any length: a man, joined with thousands of women.
TEST_F(CardsTest, noCurrencyTakesLongToMeasure)
{
    const QString endless = u"\U0001F468"_s + u"\u200D\U0001F469"_s.repeated(50'000);
    const QJsonObject transfer {{"amount", 5}, {"currency", endless}, {"comment", ""}};
    // A transfer carries its currency inside additionalData and an invoice at the top, and both
    // have to cope with it.
    for (const QJsonObject& payload :
        {QJsonObject {{"type", "money"}, {"method", "moneyTransfer"}, {"additionalData", transfer}},
            QJsonObject {{"type", "invoice"}, {"amount", 5}, {"currency", endless}, {"status", 0}}})
        EXPECT_LT(workOf([&] { zonesOf(message(payload)); }), 1) << payload["type"].toString().toStdString();
}

// Looking for the first letter, to know which way the text runs, took most of it.
TEST_F(CardsTest, textsWithoutLettersTakeNoTime)
{
    // The first text consists of 20000 separate signs, the second of a single one joined from
    // 13001. Neither contains a letter that gives a direction, so a search for one would run to
    // the very end.
    for (const QString& text :
        {u"\U0001F600"_s.repeated(20'000), u"\U0001F468"_s + u"\u200D\U0001F469"_s.repeated(13'000)})
        EXPECT_LT(workOf([&] { zonesOf(message(Words {.text = text})); }), 0.3);
}
