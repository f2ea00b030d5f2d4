/*
 * Walks through the buying of gifts, transfers, bans, protection and puzzles, page by page, and
 * stops where a posture is wanted. steps() chains small actions and lets the phone rest after
 * each, so that an action finds the page opened by the one before. The longer purchases open a
 * first page, choose the wallet and press on from there. What is bought stays bought, so ban() and
 * receivePuzzle() look at the present state first, and rows that spend money accept a smaller
 * balance.
 */
#include "Posture.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/GiftData.h"
#include "gui/puzzle/Puzzle.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "type/GiftType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/PuzzleMessageVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

// What is bought, from page to page.
namespace {
using Open = std::function<void(Phone&)>;

Open steps(std::vector<Open> all)
{
    // The list is copied into the closure, since the table builds it from temporaries. A check
    // that fails in one action ends at most that action; the next ones still run.
    return [all](Phone& phone) {
        for (const Open& step : all) {
            step(phone);
            phone.rest();
        }
    };
}

Open tap(LangText button)
{
    return [=](Phone& phone) { phone.tap(button); };
}
// Has to stand above rows, which copies it: globals of one file are initialised in the order in
// which they are defined.
const Open next = tap(Lang::textNext);

// The first time it is chosen by itself, later there is an account to choose from.
void chooseWallet(Phone& phone)
{
    phone.scrollTo(Lang::walletToCharge);
    phone.tap(Lang::walletToCharge);
    // The dialog needs time to open. Asked at once, hasOpenedDialog could still be false and the
    // account would stay unchosen.
    phone.rest();
    if (DialogManager::hasOpenedDialog)
        phone.tap("EUR");
}

// What is bought may move them.
void leaveChats(Phone& phone) { phone.openTab(4); }

// The bank says no, and the user goes on.
Open payInVain(LangText button)
{
    return [=](Phone& phone) {
        // Ordered before the tap, so that it meets the request the tap sets off. The words given
        // here are the ones then looked for on the screen.
        phone.tell("fail PUT:money/send 9999 Closed today");
        phone.tap(button);
        EXPECT_TRUE(phone.until("Closed today"));
        phone.rest();
        phone.tap(Lang::textOk);
    };
}

// --- Gifts ---

Open gift(int type)
{
    return [type](Phone& phone) {
        leaveChats(phone);
        // An empty list of news is arranged before the dialog opens, so that the answer is in
        // place if they are asked for.
        phone.tell("answer europe/account/news []");
        ServiceScreenManager::showNewGiftDialog(UsersManager::getFullUserData("u2001"), type);
    };
}

Open enter(const char* amount)
{
    // The amount is typed as text, not passed as a number, so that a mistyped one like 1.234 can
    // be entered as well. The pointer is kept, so it has to be a literal.
    return [=](Phone& phone) {
        phone.scrollTo(Lang::textAmount);
        phone.tap(Lang::textAmount);
        phone.rest();
        phone.type(amount);
        phone.tap(Lang::done);
    };
}

// --- Paid bans ---

Open ban(const QString& uid, bool isInJail)
{
    return [=](Phone& phone) {
        leaveChats(phone);
        const auto user = UsersManager::getFullUserData(uid);
        // The phone is told something only if the state is not the wanted one. For u2008 and true,
        // a user without a ban gets "ban u2008 3", the wait lasts until the ban is there, and the
        // page for buying him out opens. For u2007 and false it goes the other way round.
        if (isInJail != bool(user->banRavloVO()))
            phone.tell(isInJail ? "ban " + uid + " 3" : "unban " + uid);
        EXPECT_TRUE(phone.untilTrue([&] { return isInJail == bool(user->banRavloVO()); }));
        isInJail ? PaidBan::paidUnbanUser(user) : PaidBan::paidBanUser(user);
    };
}

void tapReason(Phone& phone) { phone.tap(Lang::banReason1); }

// He has it since the first time, and would not be sold it again.
void protect(Phone& phone)
{
    phone.tell("fail auth.getCurrentUser user.99 Busy"); // a lost answer would be asked for again
    PaidBan::buyProtection();
}

// --- Invoices and puzzles ---

void openChat(Phone& phone) { phone.openChat("u2000"); }

// A payment of 2 EUR from the user to u2000, whose chat openChat() opens. Amount and currency
// match the puzzle asked for in receivePuzzle().
std::shared_ptr<PayTaskVO> taskOf(const char* type)
{
    const auto task = make<PayTaskVO>(type);
    task->amount = 2;
    task->currency = "EUR";
    task->from_uid = Auth::uid();
    task->to_uid = "u2000";
    return task;
}

void payInvoice(Phone&) { InvoiceManager::preProcessInvoce(taskOf(PayTaskVO::TASK_TYPE_PAY_INVOICE_BY_UID)); }

// Gives the newest message of the current chat if it is a puzzle still to be paid, otherwise null.
// Older messages are not searched.
std::shared_ptr<ChatMessageVO> newestPuzzle()
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat)
        return nullptr;
    // Called for its effect, the result is dropped. It has to come before systemMessageVO() is
    // read below.
    chat->message(); // deciphers it
    const auto newest = chat->messageVO();
    const auto payload = newest ? newest->systemMessageVO() : nullptr;
    // A paid puzzle counts as none, so that after a purchase receivePuzzle() asks for a new one.
    return payload && payload->puzzleVO() && !payload->puzzleVO()->isPaid ? newest : nullptr;
}

// The partner sends one when he is asked to.
void receivePuzzle(Phone& phone)
{
    openChat(phone);
    // The chat must be open by now, as newestPuzzle() looks at the current one. A puzzle that an
    // earlier posture left unpaid is used again.
    if (!newestPuzzle())
        ChatManager::sendMessage("puzzle 2 EUR");
    EXPECT_TRUE(phone.untilTrue([] { return newestPuzzle() != nullptr; }));
    phone.rest();
}

void openPuzzle(Phone&)
{
    // Relies on receivePuzzle() having run before, which waits for an unpaid puzzle in the current
    // chat.
    const auto message = newestPuzzle();
    const auto task = taskOf(PayTaskVO::TASK_TYPE_PAY_PUZZLE_BY_UID);
    task->messageVO = message;
    Puzzle::openPuzzle();
    Puzzle::add({.task = task,
        .url = message->imageURLWithKey(),
        .crypt = true,
        .name = ChatManager::getCurrentChat()->title()});
}

// The cell in the middle stays open.
void playPuzzle(Phone& phone) { phone.tap(phone.stage().width() / 2, phone.stage().height() / 2 + 20); }

// The button in the corner.
void buyPuzzle(Phone& phone)
{
    // The middle of a button one finger wide that stands a double margin from the edges. With a
    // finger of 50 and a margin of 20 this is 45; on a stage of 400 by 800 with a bottom offset of
    // 30 the tap lands at (355, 725).
    const double side = Config::FINGER_SIZE() / 2 + Config::DOUBLE_MARGIN();
    phone.tap(phone.stage().width() - side, phone.stage().height() - Config::APPLE_BOTTOM_OFFSET() - side);
    // The tap opens a question, whose button can be tapped once it has settled.
    phone.rest();
    phone.tap(Lang::BUY);
}

// The quote mark belongs to the pattern: a text that begins with EUR 1 is meant, not one that has
// it further inside.
const Posture::Wanted lessMoney {"\"EUR 1", "each purchase leaves less in the wallet"};

// The number of next steps decides where a gift stops: after one the comment is shown, after two
// it is sent. In giftRefused, payInVain() takes the place of the second. A transfer needs its
// amount entered before the wallet is chosen, and a puzzle is paid with textSend instead.
const Posture rows[] = {
    {"gift", gift(GiftType::GIFT_10)},
    {"giftWithFee", steps({gift(GiftType::GIFT_10), &chooseWallet})},
    {"giftOfAnyAmount", gift(GiftType::GIFT_X)},
    {"sendMoneyInChat", gift(GiftType::MONEY_TRANSFER)},
    {"moneyMistyped", steps({gift(GiftType::MONEY_TRANSFER), enter("1.234")}), // which turns red
        {{"stands at", "a low form stays where it was scrolled to the field"}, {"can't be seen", "as above"}}},
    {"giftComment", steps({gift(GiftType::GIFT_10), &chooseWallet, next})},
    {"giftRefused", steps({gift(GiftType::GIFT_10), &chooseWallet, next, payInVain(Lang::textNext)})},
    {"giftSent", steps({gift(GiftType::GIFT_10), &chooseWallet, next, next}), {lessMoney}},
    {"moneySent", steps({gift(GiftType::MONEY_TRANSFER), enter("5"), &chooseWallet, next, next}), {lessMoney}},

    {"invoice", steps({&openChat, &payInvoice})},
    {"puzzle", steps({&receivePuzzle, &openPuzzle, &playPuzzle}),
        {{"lies half under", "the chat below shows through"}}},
    {"puzzlePayment", steps({&receivePuzzle, &openPuzzle, &buyPuzzle})},
    {"puzzleRefused", steps({&receivePuzzle, &openPuzzle, &buyPuzzle, payInVain(Lang::textSend)})},
    {"puzzleSolved", steps({&receivePuzzle, &openPuzzle, &buyPuzzle, tap(Lang::textSend)})},

    {"banReasons", steps({ban("u2007", false), &chooseWallet, next})},
    {"banDone", steps({ban("u2007", false), &chooseWallet, next, &tapReason, next}), {lessMoney}},
    {"unbanDone", steps({ban("u2008", true), &chooseWallet, next}), {lessMoney}},
    {"protectionDone", steps({&protect, &chooseWallet, next}), {lessMoney}},
};
}

INSTANTIATE_TEST_SUITE_P(purchase, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
