/*
 * Follows a priced puzzle from the partner's message through the game to its payment. A PayTaskVO
 * carries the message from receivePuzzle() to play(), and completing the payment means invoking
 * S_PAY_TASK_COMPLETED with that same task. The chat may have been left by then, so the tests look
 * at the texts and the log of the test server to see whether the payment arrived there.
 */
#include "gui/puzzle/Puzzle.h"

#include "Config.h"
#include "platform/Reachability.h"
#include "platform/Stage.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/PuzzleMessageVO.h"

namespace {
class PuzzleTest : public EngineTest {
protected:
    PuzzleTest()
    {
        // Signing in comes first, then the list of chats, and only then can a test open one.
        signIn();
        loadList();
        const auto layer = make<Sprite>();
        stage().addChild(layer);
        Puzzle::setStage(&stage(), layer);
    }

    static std::shared_ptr<PuzzleMessageVO> priceOf(const ChatMessageVO& message)
    {
        // Null for an ordinary text and for a system message that is no puzzle, so a caller must
        // know what it holds before it reads the price.
        return message.systemMessageVO() ? message.systemMessageVO()->puzzleVO() : nullptr;
    }

    static std::shared_ptr<ChatMessageVO> newest(ChatVO& chat)
    {
        chat.message(); // deciphers it
        return chat.messageVO();
    }

    // The partner sends one when he is asked to.
    std::shared_ptr<PayTaskVO> receivePuzzle(ChatVO& chat)
    {
        ChatManager::sendMessage("puzzle 2 EUR");
        // At first the newest message may still be the request itself, for which priceOf() gives
        // null. The wait ends when the partner's puzzle has taken its place.
        EXPECT_TRUE(untilTrue([&] { return priceOf(*newest(chat)) != nullptr; }));
        const auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
        task->amount = 2;
        task->currency = "EUR";
        task->messageVO = newest(chat);
        return task;
    }
    void play(const std::shared_ptr<PayTaskVO>& task)
    {
        Puzzle::openPuzzle();
        Puzzle::add({.task = task, .url = task->messageVO->imageURLWithKey(), .crypt = true, .name = "Partner"});
    }
};
}

TEST_F(PuzzleTest, whatWasPaidIsOpenForEverybodyAlsoFromAnotherChat)
{
    const auto chat = open();
    const auto task = receivePuzzle(*chat);
    play(task);
    EXPECT_TRUE(until("Click to play game"));
    seconds(1);
    tap(stage().width() / 2, stage().height() / 2 + 20);
    seconds(1);
    EXPECT_FALSE(sees("Click to play game"));
    Puzzle::closePuzzle();
    // Closing what is closed already must do no harm.
    Puzzle::closePuzzle();
    seconds(1);
    EXPECT_FALSE(sees("Partner"));

    // The same task again: the game must be found as it was left, without the invitation to start.
    play(task);
    seconds(2);
    EXPECT_FALSE(sees("Click to play game")) << "it goes on where he left";
    Puzzle::closePuzzle(false);
    // Another chat is open when the payment completes, so the paid mark has to reach the chat of
    // the message and not the one on show.
    open("u2003");
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(task);
    // The message in memory is marked at once, while the server's copy has to be waited for.
    EXPECT_TRUE(priceOf(*task->messageVO)->isPaid) << "nobody pays twice";
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1)[0].contains("\"isPaid\":true"); }));
}

TEST_F(PuzzleTest, onlyWhatIsThereIsForSale)
{
    // The slot below is a plain function pointer, made by the + before the lambda, so it cannot
    // capture and counts in a static. The reset is needed because a static keeps its value when
    // the test runs again.
    static int questions;
    questions = 0;
    DialogManager::S_SHOW.add(+[] { ++questions; });
    const auto tapCart = [this] {
        // The middle of a button one finger size wide in the bottom right corner, inside the
        // double margin and above the bottom offset.
        tap(stage().width() - Config::DOUBLE_MARGIN() - Config::FINGER_SIZE() / 2.0,
            stage().height() - Config::APPLE_BOTTOM_OFFSET() - Config::DOUBLE_MARGIN() - Config::FINGER_SIZE() / 2.0);
    };
    const auto chat = open();
    const auto task = receivePuzzle(*chat);
    // The network goes before the game starts, so the picture cannot load and the cart has nothing
    // to sell.
    Reachability::setNetwork(false);
    play(task);
    seconds(15); // the crossed-out picture stands there
    tapCart();
    EXPECT_EQ(questions, 0);
    Reachability::setNetwork(true);
    // The picture is fetched once the network is back, without a new call to play(). Now one tap
    // must ask exactly one question.
    EXPECT_TRUE(until("Click to play game"));
    seconds(2);
    tapCart();
    EXPECT_EQ(questions, 1);
}

TEST_F(PuzzleTest, whatWasPaidOpensAlsoOnceItsMessageHasGone)
{
    const auto chat = open();
    const auto task = receivePuzzle(*chat);
    // As in the list of the open chat.
    task->messageVO = chat->getMessageById(task->messageVO->id());
    ASSERT_TRUE(task->messageVO);
    // This object comes from the list and not from newest(), so it is deciphered here before
    // play() reads the address of its picture.
    task->messageVO->decrypt(chat->chatSecurityKey(), chat->pin());
    play(task);
    Puzzle::closePuzzle(false);
    open("u2003");
    // The test rests on this: opening the other chat disposed the message that the task still
    // holds. The payment must reach the server all the same.
    ASSERT_TRUE(task->messageVO->isDisposed());
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(task);
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1)[0].contains("\"isPaid\":true"); }));
}

TEST_F(PuzzleTest, whoAsksInSecretBuysInSecret)
{
    const auto chat = open();
    const auto task = receivePuzzle(*chat);
    play(task);
    Puzzle::closePuzzle(false);
    // An anonymous question whose author is the signed-in user himself, so his purchase must be
    // announced under "Secret" and not under his name.
    const auto question
        = make<QuestionVO>(QJsonObject {{"uid", "q"}, {"anonymous", 1}, {"user", QJsonObject {{"uid", Auth::uid()}}}});
    // The question must be in place before the payment completes, as the announcement is sent
    // then.
    chat->setQuestion(question);
    InvoiceManager::S_PAY_TASK_COMPLETED.invoke(task);
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("Secret bought your puzzle"); }));
}
