#include "DialogTest.h"
#include "sys/payments/vo/PayRecord.h"

class CodeDialogsTest : public DialogTest {
protected:
    DialogAnswer note()
    {
        return [this](int code, const QString& first, const QString& second) {
            answers += QStringList {QString::number(code), first, second}.join('|');
        };
    }
    QStringList answers {};
};

TEST_F(CodeDialogsTest, aCodeEnteredBeforeIsShownOnlyInClear)
{
    DialogManager::showSecureCode(note(), true, true, "4321");
    wait();
    EXPECT_TRUE(sees("Enter Security Code"));
    tap("OK");
    wait();
    DialogManager::showSecureCode(note(), false, false, "4321");
    wait();
    EXPECT_TRUE(sees("Repeat Security Code"));
    tap("OK");
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
    tap("Security code");
    type("12");
    tap("CANCEL");
    EXPECT_EQ(answers, QStringList({"1|4321|", "2|12|"}));
}

TEST_F(CodeDialogsTest, aboveTheKeyboardOfALyingPhoneTheTitleStillSaysWhatToType)
{
    stage().resize({1280, 720});
    DialogManager::showSecureCode(note(), true, true);
    wait();
    stage().setKeyboardHeight(360);
    wait();
    EXPECT_TRUE(sees("Enter Security Code"));
    EXPECT_FALSE(sees("OK"));
    stage().setKeyboardHeight(0);
    wait();
    EXPECT_TRUE(sees("OK"));
    tap("CANCEL");
}

TEST_F(CodeDialogsTest, aNumberToTalkWithIsGivenAsTypedOrNotAtAll)
{
    const auto give = [this](const QString& number) {
        DialogManager::showPhone(note());
        wait();
        tap("Type phone");
        wait();
        type(number);
        tap("OK");
        wait();
    };
    give("04179");
    EXPECT_TRUE(DialogManager::hasOpenedDialog) << "too short";
    tap("CANCEL");
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    wait();
    give("041791");
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    EXPECT_EQ(answers, QStringList("1|041791|"));
}

TEST_F(CodeDialogsTest, aCardIsVerifiedByAmountOrCode)
{
    const auto card = make<PayRecord>(QJsonObject {{"ccy", "EUR"}});
    DialogManager::showVerify(note(), card);
    wait();
    EXPECT_TRUE(sees("EUR"));
    type("1.23");
    wait();
    tap("Code");
    wait();
    EXPECT_FALSE(sees("EUR"));
    tap("VERIFY");
    EXPECT_TRUE(DialogManager::hasOpenedDialog) << "what was typed as the amount is no code";
    wait();
    tap("Code"); // now also what stands in the field
    type("12345");
    tap("VERIFY");
    EXPECT_EQ(answers, QStringList("1|12345|code"));
}

TEST_F(CodeDialogsTest, theHiddenDigitsActivateACard)
{
    DialogManager::showActivateCard(note(), make<PayRecord>(), "529900******1234");
    wait();
    type("2233");
    tap("ACTIVATE");
    EXPECT_EQ(answers, QStringList("1|2233|"));
}
