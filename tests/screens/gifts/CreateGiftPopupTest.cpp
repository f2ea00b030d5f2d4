#include "MobileGui.h"
#include "data/GiftData.h"
#include "data/screenAction/customActions/AddInvoiceAction.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/simulator/TextFinder.h"
#include "support/AppTest.h"
#include "sys/Gifts.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

namespace {
class CreateGiftPopupTest : public AppTest {
protected:
    // The payments servers want to know how late it is.
    CreateGiftPopupTest() { Clock::setManual(QDateTime::currentMSecsSinceEpoch()); }

    void openPartner()
    {
        start();
        signIn();
        ASSERT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
        seconds(1);
        const auto chat = make<ChatScreenData>();
        chat->type = ChatScreenType::User;
        chat->usersUIDs = QStringList("u2000");
        MobileGui::showChatScreen(chat);
        ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
        seconds(1);
    }

    static std::shared_ptr<GiftData> tipsFor(const ChatVO& answer)
    {
        const auto tips = make<GiftData>();
        tips->type = GiftType::FIXED_TIPS;
        tips->currency = "EUR";
        tips->customValue = 5;
        tips->chatUID = answer.uid();
        tips->user = answer.partner()->userVO();
        tips->commentAvaliable = false;
        return tips;
    }

    void chooseWallet(const char* commission = "0.10 EUR")
    {
        ASSERT_TRUE(until("Wallet to charge"));
        seconds(1);
        tap("Wallet to charge");
        ASSERT_TRUE(until(QStringLiteral("Commision will be ") + commission));
    }

    void chooseKnownWallet()
    {
        ASSERT_TRUE(until("Wallet to charge"));
        seconds(1);
        tap("Wallet to charge");
        ASSERT_TRUE(until("Select account"));
        seconds(1);
        tap("**** 05000018");
        ASSERT_TRUE(until("Commision will be"));
    }

    // As far as its comment.
    void chooseGift(int type)
    {
        Gifts::startGift(type);
        chooseWallet();
        tap("Next");
        seconds(1);
    }

    void beginToReward()
    {
        openPartner();
        server.tell("replies q1 u2001 At the old mill");
        AnswersManager::loadAnswersFromPHP("q1");
        const auto answer = [] { return AnswersManager::getChatByQuestionUID("q1"); };
        ASSERT_TRUE(untilTrue([&] { return answer() != nullptr; }));
        const auto screen = make<ChatScreenData>();
        screen->chatVO = answer();
        MobileGui::showChatScreen(screen);
        ASSERT_TRUE(until("I'm satisfied"));
        Gifts::startSendMoney(tipsFor(*answer()));
        chooseWallet();
    }

    // The answer waits for the server's "release", or never comes.
    void payAndHold(const QString& fault = "hold")
    {
        chooseGift(GiftType::GIFT_5);
        server.tell(fault + " PUT:money/send");
        tap("Next");
        ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/send") == 1; }));
    }
};
}

TEST_F(CreateGiftPopupTest, aGiftIsPaidForOnceAndThePartnerGetsIt)
{
    openPartner();
    chooseGift(GiftType::GIFT_10);
    server.tell("fail PUT:money/send 2010 Password");
    tap("Next");
    ASSERT_TRUE(until("Forgot password"));
    pressKey("back");
    seconds(1);
    EXPECT_TRUE(sees("Add comment"));
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
    tap("Next");
    ASSERT_TRUE(until("The gift was sent"));
    seconds(2);
    tap("Done");
    EXPECT_TRUE(until("You praised Partner"));
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
    EXPECT_EQ(server.callsOf("PUT:money/send"), 2);
}

TEST_F(CreateGiftPopupTest, whyThePasswordCouldNotBeCheckedIsTold)
{
    openPartner();
    chooseGift(GiftType::GIFT_10);
    server.tell("fail PUT:money/send 2010 Password");
    tap("Next");
    ASSERT_TRUE(until("Forgot password"));
    seconds(1);
    type("bank123");
    server.tell("fail POST:session 9999 Closed for an hour");
    tap("OK");
    EXPECT_TRUE(until("Closed for an hour"));
    EXPECT_TRUE(until("Forgot password"));
}

TEST_F(CreateGiftPopupTest, aGiftThatMeetsTheLimitIsThereAgainAfterTheQuestionnaire)
{
    openPartner();
    chooseGift(GiftType::GIFT_10);
    server.tell("fail PUT:money/send 3010 Limit reached");
    tap("Next");
    ASSERT_TRUE(until("Additional information required"));
    seconds(2);
    EXPECT_FALSE(sees("You cancelled payment"));
    pressKey("back");
    chooseKnownWallet();
    tap("Next");
    seconds(1);
    tap("Next");
    EXPECT_TRUE(until("The gift was sent"));
}

TEST_F(CreateGiftPopupTest, theFeeIsSeenOnASmallPhone)
{
    pose("android", 240, {480, 800});
    openPartner();
    ASSERT_TRUE(untilTrue([] { return LangManager::getAvailableLanguages().size() == 2; }));
    LangManager::selectLangByIndex(0, {}); // German, which needs more room
    ASSERT_TRUE(untilTrue([] { return Lang::textNext.text() != "Next"; }));
    Gifts::startGift(GiftType::GIFT_10);
    ASSERT_TRUE(until(Lang::walletToCharge));
    seconds(1);
    tap(Lang::walletToCharge);
    ASSERT_TRUE(until(Lang::commisionWillBe));
    for (const QSize size : {stage().size(), QSize(800, 480), QSize(480, 800)}) {
        stage().resize(size);
        seconds(0.5);
        const auto fee = TextFinder(stage()).find(Lang::commisionWillBe);
        EXPECT_TRUE(fee && fee->box == fee->whole) << size.width();
    }
}

TEST_F(CreateGiftPopupTest, whoIsOnlyInThePhonebookIsPaidByPhone)
{
    pose("android", 320, {720, 1280});
    Files::write(Device::documentsFolder() + "/contacts.txt", "Grandpa\t+41791112233\n");
    start();
    signIn();
    seconds(1);
    tap(360, 1232); // the contacts
    for (const char* way : {"Phone", "Grandpa"}) {
        ASSERT_TRUE(until(way));
        seconds(1);
        tap(way);
    }
    ASSERT_TRUE(until("+41791112233"));
    seconds(1);
    tap(447, 804); // the money button
    ASSERT_TRUE(until("Amount"));
    seconds(1);
    tap("Amount");
    seconds(1);
    type("5");
    tap("DONE");
    seconds(1);
    tap("Wallet to charge");
    ASSERT_TRUE(until("Commision will be 0.10 EUR"));
    for (int page = 1; page <= 2; ++page) {
        tap("Next");
        seconds(1);
    }
    EXPECT_TRUE(until("Money was transfered"));
    const QJsonArray payments = Json::parse(server.ask("payments", "payments ")).toArray();
    EXPECT_TRUE(std::ranges::any_of(payments,
        [](const QJsonValue& payment) { return payment["to"] == "+41791112233" && payment["amount"] == "5.00"; }));
}

TEST_F(CreateGiftPopupTest, theBackKeyEndsWritingBeforeAnythingBelow)
{
    const auto back = [this] { pressKey("back"), seconds(1); };
    openPartner();
    chooseGift(GiftType::GIFT_5);
    tap("Add comment");
    seconds(1);
    ASSERT_TRUE(sees("Compose message"));
    back();
    EXPECT_FALSE(sees("Compose message"));
    EXPECT_TRUE(sees("Add comment"));
    back();
    back();
    ASSERT_FALSE(ServiceScreenManager::hasOpenedDialog);

    make<AddInvoiceAction>()->execute();
    ASSERT_TRUE(until("Add your description..."));
    tap("Add your description...");
    seconds(1);
    back();
    EXPECT_TRUE(sees("Add your description..."));
}

TEST_F(CreateGiftPopupTest, thePartnerGetsAGiftWhosePopupWasClosed)
{
    openPartner();
    payAndHold();
    pressKey("back");
    seconds(1);
    pressKey("back");
    seconds(1);
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
    server.tell("release");
    EXPECT_TRUE(until("Money transfered"));
    tap("OK");
    EXPECT_TRUE(until("You praised Partner"));
}

TEST_F(CreateGiftPopupTest, promisedTipsArePaidOnce)
{
    openPartner();
    const auto tips = tipsFor(*ChatManager::getCurrentChat());
    Gifts::startSendMoney(tips);
    chooseWallet();
    server.tell("fail PUT:money/send 9999 Closed");
    tap("Next");
    ASSERT_TRUE(until("Closed"));
    tap("Ok");
    seconds(1);
    server.tell("hold PUT:money/send");
    tap("Next");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/send") == 2; }));
    pressKey("back");
    seconds(1);
    ASSERT_FALSE(ServiceScreenManager::hasOpenedDialog);

    Gifts::startSendMoney(tips);
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
    EXPECT_TRUE(until("Pending payment"));
}

// The wallet is charged in euros, and so is the commission that the line above it names.
TEST_F(CreateGiftPopupTest, whatWasPaidIsToldInOneCurrency)
{
    openPartner();
    const auto tips = tipsFor(*ChatManager::getCurrentChat());
    tips->currency = "CHF";
    tips->customValue = 3.5;
    Gifts::startSendMoney(tips);
    chooseWallet("0.11 EUR");
    tap("Next");
    ASSERT_TRUE(until("Money was transfered"));
    seconds(2);
    EXPECT_TRUE(sees("-CHF 3.6"));
}

TEST_F(CreateGiftPopupTest, aQuestionsRewardIsPaidToOneAnswerer)
{
    openPartner();
    server.tell("replies q1 u2001 At the old mill");
    server.tell("replies q1 u2003 Behind the station");
    AnswersManager::loadAnswersFromPHP("q1");
    const auto first = [] { return AnswersManager::getChatByQuestionUID("q1"); };
    const auto second = [&] { return AnswersManager::getNextAnswer("q1", first() ? first()->uid() : ""); };
    ASSERT_TRUE(untilTrue([&] { return first() && second(); }));
    Gifts::startSendMoney(tipsFor(*first()));
    chooseWallet();
    server.tell("hold PUT:money/send");
    tap("Next");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/send") == 1; }));
    pressKey("back");
    seconds(1);

    Gifts::startSendMoney(tipsFor(*second()));
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
    EXPECT_TRUE(until("Pending payment"));
    const auto question = QuestionsManager::getQuestionByUID("q1");
    ASSERT_TRUE(question);
    EXPECT_FALSE(complainAbout(*question, *first(), "Stop")) << "he throws away what he pays for";
}

// On his other phone, perhaps.
TEST_F(CreateGiftPopupTest, aRewardThatHasBeenPaidMeanwhileIsNotOwedAnyMore)
{
    beginToReward();
    server.tell("closes q1");
    seconds(1);
    if (sees("Next"))
        tap("Next");
    EXPECT_FALSE(untilTrue([this] { return server.callsOf("PUT:money/send") > 0; }, 3));
}

TEST_F(CreateGiftPopupTest, aRewardThatWaitsForThePasswordEndsWithItsQuestion)
{
    beginToReward();
    server.tell("fail PUT:money/send 2010 Password");
    tap("Next");
    ASSERT_TRUE(until("Forgot password"));
    seconds(1);
    server.tell("closes q1");
    EXPECT_TRUE(untilTrue([this] { return !sees("Forgot password") && !ServiceScreenManager::hasOpenedDialog; }));
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(CreateGiftPopupTest, aGiftWithoutAnAnswerIsNotOfferedAgainButLookedFor)
{
    openPartner();
    payAndHold("cut");
    EXPECT_TRUE(until("Pending payment"));
    EXPECT_FALSE(sees("Add comment"));
    tap("Ok");
    ASSERT_TRUE(until("Please enter Payments password"));
    EXPECT_TRUE(sees("Pending payment")) << "nobody knows what the password is for";
    tap("Ok");
    ASSERT_TRUE(until("Forgot password"));
    seconds(1);
    type("bank123");
    tap("OK");
    EXPECT_TRUE(until("Money transfered"));
    tap("Ok");
    EXPECT_TRUE(until("You praised Partner"));
    EXPECT_EQ(server.callsOf("PUT:money/send"), 1);
}

TEST_F(CreateGiftPopupTest, theSessionEndsUnderAPaymentAndNobodyIsTold)
{
    openPartner();
    payAndHold();
    Auth::clearAuthorization();
    ASSERT_TRUE(until("Request code"));
    EXPECT_FALSE(sees("Add comment"));
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
    EXPECT_FALSE(InvoiceManager::isProcessingInvoice());

    signIn();
    releaseReplies();
    EXPECT_FALSE(server.log().contains("WS msgAdd"));
}

TEST_F(CreateGiftPopupTest, anAmountHasTwoDecimals)
{
    openPartner();
    Gifts::startGift(GiftType::GIFT_X);
    chooseWallet();
    tap("Amount");
    seconds(1);
    type("5,555");
    tap("DONE");
    seconds(1);
    tap("Next");
    seconds(1);
    EXPECT_FALSE(sees("Add comment"));
    tap("5.555");
    seconds(1);
    pressKey("backspace");
    tap("DONE");
    seconds(1);
    tap("Next");
    EXPECT_TRUE(until("Add comment"));
}

TEST_F(CreateGiftPopupTest, aCallTakesNeitherAmountNorCommentAway)
{
    openPartner();
    Gifts::startGift(GiftType::GIFT_X);
    const auto takeCall = [this] {
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
        server.tell("hangup");
        ASSERT_TRUE(until("Wallet to charge"));
        seconds(1);
        EXPECT_TRUE(sees("7.5"));
    };
    ASSERT_TRUE(until("Amount"));
    seconds(1);
    tap("Amount");
    type("7.5");
    takeCall();
    chooseWallet();
    tap("Next");
    seconds(1);
    tap("Add comment");
    seconds(2);
    type("Happy birthday");
    takeCall();
    chooseKnownWallet();
    tap("Next");
    EXPECT_TRUE(until("Happy birthday"));
}
