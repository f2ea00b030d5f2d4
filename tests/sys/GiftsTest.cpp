/*
 * Checks what becomes of a gift once its payment is complete: who is told, in which chat, and what
 * stays untold. The fixture signs in with the managers for channels, answers, questions and gifts
 * running, and startPaying() hands a payment to Gifts. Firing S_PAY_TASK_COMPLETED then stands for
 * its success, and S_FOUND for a payment that an earlier run has left. Most results are read from
 * the newest message that the server has of a chat.
 */
#include "sys/Gifts.h"

#include "data/GiftData.h"
#include "support/EngineTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "type/GiftType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/PhonebookUserVO.h"

namespace {
using Chat = ChatManager::Chat;

class GiftsTest : public EngineTest {
protected:
    // The managers start before signIn(), so they are in place when the session is authorized.
    GiftsTest()
    {
        ChannelsManager::init();
        AnswersManager::init();
        QuestionsManager::init();
        Gifts::init();
        signIn();
        loadList();
    }

    // Registers the payment without completing it; the test does that by firing
    // S_PAY_TASK_COMPLETED with the task returned here.
    std::shared_ptr<PayTaskVO> startPaying(const std::shared_ptr<ChatUserVO>& receiver, const QString& chatUID = {})
    {
        const auto gift = make<GiftData>();
        gift->user = receiver->userVO();
        gift->recieverSecret = receiver->secretMode();
        gift->chatUID = chatUID;
        auto payment = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
        payment->callID = "1767225600000_gift";
        Gifts::awaitPayment(payment, gift);
        return payment;
    }

    Chat answerTo(const QString& text)
    {
        QuestionsManager::setInOut(true);
        QuestionsManager::getNotResolved();
        // Searches anew at each call, as the list fills only when the server has answered; until
        // then it gives null.
        const auto mine = [&]() -> QuestionsManager::Question {
            for (const auto& question : QuestionsManager::getMine())
                if (question->text() == text)
                    return question;
            return nullptr;
        };
        EXPECT_TRUE(untilTrue([&] { return mine() != nullptr; }));
        // Needs the question's uid, so it can't be asked for until the question has been found.
        AnswersManager::loadAnswersFromPHP(mine()->uid());
        EXPECT_TRUE(untilTrue([&] { return AnswersManager::getChatByQuestionUID(mine()->uid()) != nullptr; }));
        return AnswersManager::getChatByQuestionUID(mine()->uid());
    }
};
}

TEST_F(GiftsTest, aGiftIsToldWhereItWasGivenAlsoFromAnotherChat)
{
    const Chat answer = answerTo("Where can one swim in the lake?");
    ChatManager::openChatByVO(answer);
    // Started without a chat uid while the answer's chat is open. Another chat is opened before
    // the payment completes, and the message must still reach the first.
    const auto payment = startPaying(answer->partner());
    open("u2003");
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(payment);
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(answer->uid(), 1)[0].contains("giftSent"); }));
}

TEST_F(GiftsTest, moneyForWhoHasBlockedTheUserStandsInTheUsersChat)
{
    Chat chat = open();
    server.tell("refuse");
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(startPaying(chat->partner(), chat->uid()));
    // Holds chat by reference, so after the restart below it examines the newly loaded chat. The
    // newest message must be a system message with a negative id.
    const auto isTold = [&] {
        const auto& last = chat->messages().back();
        last->decrypt(chat->chatSecurityKey(), chat->pin());
        return last->id() < 0 && last->systemMessageVO();
    };
    EXPECT_TRUE(untilTrue(isTold));
    EXPECT_TRUE(chat->getMsgStatusCode(chat->messageID()).isNull()) << "it will never leave";

    const QString uid = chat->uid();
    // A condition that never holds makes this a plain wait on the wall clock, and its false is
    // expected. seconds() would move only the app's clock and leave real files hardly any time.
    untilTrue([] { return false; }, 0.5); // until it is stored
    startAnew();
    // Looked up again by uid, so that the check doesn't rest on the object from before the
    // restart.
    chat = ChatManager::getChatByUID(uid);
    ASSERT_TRUE(chat);
    // Loads the messages, which the last check needs.
    open();
    EXPECT_TRUE(untilTrue(isTold)) << "he would send the money again";
}

TEST_F(GiftsTest, whoHidesInAChannelIsNotNamedForHisGift)
{
    ChannelsManager::getChannels();
    const auto own = []() -> Chat {
        for (const auto& channel : ChannelsManager::getAllChannels())
            if (channel->title().startsWith("Balcony gardens"))
                return channel;
        return nullptr;
    };
    ASSERT_TRUE(untilTrue([&] { return own() != nullptr; }));
    const Chat channel = own();
    // The projection turns each member's pointer into a reference, on which secretMode() is the
    // test; the first hidden member is taken.
    const auto hidden = std::ranges::find_if(
        channel->users(), &ChatUserVO::secretMode, [](const auto& member) -> auto& { return *member; });
    ASSERT_NE(hidden, channel->users().end());
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(startPaying(*hidden, channel->uid()));
    ASSERT_TRUE(untilTrue([&] { return textsAtServer(channel->uid(), 1)[0].contains("methodGiftInGroupChat"); }));
    // The channel hears of the gift but not the receiver's uid. The user's private chat with the
    // same person must stay silent too, as a "giftSent" there would give away who is hiding.
    EXPECT_FALSE(textsAtServer(channel->uid(), 1)[0].contains((*hidden)->uid()));
    const Chat known = ChatManager::getChatWithUsersList({(*hidden)->uid()});
    ASSERT_TRUE(known);
    EXPECT_FALSE(textsAtServer(known->uid(), 1)[0].contains("giftSent"));
}

TEST_F(GiftsTest, whoHasNoUidIsToldNothing)
{
    // The server counts from its start and the setup may have opened chats, so only the difference
    // says something.
    const int opened = callsOf("chat.start");
    const auto gift = make<GiftData>();
    gift->user = make<PhonebookUserVO>(QJsonObject {{"name", "Grandpa"}, {"phone", "41791112233"}})->userVO();
    gift->type = GiftType::MONEY_TRANSFER;
    const auto payment = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
    payment->callID = "1767225600000_gift";
    Gifts::awaitPayment(payment, gift);
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(payment);
    // As an earlier run has left it.
    SentPayments::S_FOUND.invoke("1767225600001_gift",
        {.sequel = {.gift = {{"type", GiftType::MONEY_TRANSFER}, {"user", QJsonObject {{"uid", ""}}}}}});
    // There is no event to wait for when nothing should happen, so a wrong call gets a full second
    // to show up.
    untilTrue([] { return false; }, 1);
    EXPECT_EQ(callsOf("chat.start"), opened);
}

TEST_F(GiftsTest, tipsThatTheLastRunPaidEndTheirQuestion)
{
    const Chat answer = answerTo("Who repairs old radios?");
    // These are kept as strings because the session is emptied before they are used.
    const QString chat = answer->uid();
    const QString partner = answer->partner()->uid();
    const QString questionUID = answer->questionID();
    SessionEnd::empty(); // as a run begins
    SentPayments::S_FOUND.invoke("1767225600000_tips",
        {.sequel = {.gift = {{"type", GiftType::FIXED_TIPS}, {"customValue", 5}, {"currency", "CHF"}, {"chatUID", chat},
                        {"user", QJsonObject {{"uid", partner}}}}}});
    // Looks the question up in every round, since the emptied session has to get it again and the
    // lookup can give null until then.
    EXPECT_TRUE(untilTrue([&] {
        const auto question = QuestionsManager::getQuestionByUID(questionUID, false);
        return question && question->status() == "resolved";
    }));
    // Ending the question is one half; its chat must also be told.
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(chat, 1)[0].contains("Satisfied"); }));
}
