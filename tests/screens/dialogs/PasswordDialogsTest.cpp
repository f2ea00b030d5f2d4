#include "DialogTest.h"

#include "platform/TextField.h"

class PasswordDialogsTest : public DialogTest {
protected:
    DialogAnswer note()
    {
        return [this](int code, const QString& first, const QString& second) {
            answers += QStringList {QString::number(code), first, second}.join('|');
        };
    }
    void fill(const QStringList& passwords)
    {
        const QStringList fields {"Enter current password", "Enter new password", "Repeat new password"};
        for (int i = 0; i < fields.size(); ++i) {
            tap(fields[i]);
            type(passwords[i]);
        }
    }
    QStringList answers {};
};

TEST_F(PasswordDialogsTest, thePaymentPasswordGoesOutAsTyped)
{
    const auto open = [this] {
        DialogManager::showPayPass(note());
        wait();
    };
    open();
    type("  ");
    tap("OK");
    EXPECT_EQ(answers, QStringList()) << "blanks are no password";
    back();
    open();
    type(" a b ");
    tap("OK");
    open();
    tap("Forgot password");
    open();
    back(); // closes the keyboard
    back();
    EXPECT_EQ(answers, QStringList({"0|  |", "1| a b |", "3||", "0||"}));
}

TEST_F(PasswordDialogsTest, aNewPasswordIsTypedTwiceAndLongEnough)
{
    for (const QStringList& passwords : {
             QStringList {"old", "secret", "Secret"},
             QStringList {"old", "short", "short"},
             QStringList {"secret", "secret", "secret"},
             QStringList {" ", "secret", "secret"},
             QStringList {"old", "secret", "secret"},
         }) {
        DialogManager::showChangePayPass(note());
        wait();
        fill(passwords);
        tap("CHANGE");
        if (DialogManager::hasOpenedDialog)
            tap("CANCEL");
        wait();
    }
    EXPECT_EQ(answers, QStringList({"0||", "0||", "0||", "0||", "1|old|secret"}));
}

TEST_F(PasswordDialogsTest, whatIsTypedIsSeenOnAPhoneThatLiesOnItsSide)
{
    stage().resize({1280, 720});
    DialogManager::showChangePayPass(note());
    wait();
    tap("Enter current password");
    stage().setKeyboardHeight(430);
    wait();
    const auto field = stage().focus();
    ASSERT_TRUE(field);
    const QRectF place = field->measure(&stage());
    EXPECT_GE(place.top(), 0);
    EXPECT_LE(place.bottom(), 720 - 430);
    EXPECT_FALSE(sees("CHANGE"));
    stage().setKeyboardHeight(0);
    wait();
    EXPECT_TRUE(sees("CHANGE"));
}

TEST_F(PasswordDialogsTest, aChatsPinIsLongEnough)
{
    const auto open = [this] {
        DialogManager::showPin(note());
        wait();
        tap("Enter PIN");
    };
    open();
    type("  12345  ");
    tap("OK");
    wait();
    EXPECT_TRUE(DialogManager::hasOpenedDialog) << "five signs are too few";
    back();
    wait();
    open();
    type("  1 345п  ");
    tap("OK");
    wait();
    EXPECT_EQ(answers, QStringList({"0||", "1|1 345п|"}));
}
