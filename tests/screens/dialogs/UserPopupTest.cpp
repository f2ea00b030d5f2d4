#include "DialogTest.h"

#include "data/UserPopupData.h"
#include "platform/TextField.h"
#include "screens/dialogs/userPopup/UserPopup.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"
#include "vo/users/UserVO.h"

#include <QDateTime>

namespace {
class UserPopupTest : public DialogTest {
protected:
    UserPopupTest() { member->setDataFromContactObject({{"uid", "u7"}, {"name", "Zoë Miller"}, {"fxid", 9}}); }

    void open(const ScreenClass& popup)
    {
        const auto data = make<UserPopupData>();
        data->data = member;
        data->isSecret = isSecret;
        data->additionalData = ban;
        data->resultData = make<UserBanData>();
        data->callback = [this](const QString& response, const std::shared_ptr<UserPopupData>& result) {
            answers
                += QStringList {response, result->data->uid(), result->resultData->reason, result->resultData->duration}
                       .join('|');
        };
        DialogManager::showDialog(popup, data);
        wait();
    }

    std::shared_ptr<UserVO> member = make<UserVO>();
    std::shared_ptr<UserBanData> ban {};
    bool isSecret = false;
    QStringList answers {};
};
}

TEST_F(UserPopupTest, aBanTellsReasonAndLength)
{
    open(Screens::BanUserPopup);
    tap("Ban");
    wait();
    open(Screens::BanUserPopup);
    tap("Reason for ban");
    type("Rude <b>words");
    tap("Month");
    tap("Ban");
    wait();
    EXPECT_EQ(
        answers, QStringList({"responseAccept|u7||durationHour", "responseAccept|u7|Rude <b>words|durationMonth"}));
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}

TEST_F(UserPopupTest, aReasonCanBeTakenBack)
{
    open(Screens::BanUserPopup);
    tap("Reason for ban");
    type("Rude");
    tap("Day");
    seconds(1);
    tap("Rude");
    seconds(1);
    pressKey("backspace");
    tap("Hour");
    seconds(1);
    tap("Ban");
    wait();
    EXPECT_EQ(answers, QStringList("responseAccept|u7||durationHour"));
}

TEST_F(UserPopupTest, onAPhoneThatLiesTheReasonStandsAboveTheKeyboard)
{
    pose("ios", 326, {1334, 750});
    wait();
    open(Screens::BanUserPopup);
    stage().setKeyboardHeight(400);
    tap("Reason for ban");
    wait();
    const auto field = stage().focus();
    ASSERT_TRUE(field);
    ASSERT_EQ(Keyboard::height(), 400);
    EXPECT_GE(field->toStage({0, 0}).y(), 0);
    EXPECT_LE(field->toStage({0, field->height()}).y(), stage().height() - Keyboard::height());
}

TEST_F(UserPopupTest, onlyTheButtonsAnswer)
{
    open(Screens::KickUserPopup);
    tapClose();
    wait();
    open(Screens::KickUserPopup);
    back();
    wait();
    EXPECT_EQ(answers, QStringList());
    open(Screens::KickUserPopup);
    tap("Cancel");
    wait();
    EXPECT_EQ(answers, QStringList("responseReject|u7||"));
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}

TEST_F(UserPopupTest, whoHidesStaysHidden)
{
    isSecret = true;
    open(Screens::SetModeratorUserPopup);
    EXPECT_TRUE(sees("Secret"));
    EXPECT_FALSE(sees("Zoë Miller"));
}

TEST_F(UserPopupTest, aBanIsExplained)
{
    ban = make<UserBanData>();
    ban->reason = "Rude <b>words";
    ban->banCreatedTime = 1'800'000'000;
    ban->banEndTime = ban->banCreatedTime + 48 * 3600;
    open(Screens::UnbanUserPopup);
    const QString end = QDateTime::fromSecsSinceEpoch(qint64(ban->banEndTime)).toString("HH:mm dd.MM.yyyy");
    for (const QString& text : {QString("Zoë Miller"), ban->reason, "48 hours until " + end, QString("Banned")})
        EXPECT_TRUE(sees(text)) << text.toStdString();
    tap("Cancel");
    wait();

    ban->banEndTime = 0;
    const auto data = make<RecordDialogData>();
    data->record = ban;
    DialogManager::showDialog(Screens::BanInfoPopup, data);
    wait();
    EXPECT_TRUE(sees("Permanent"));
    EXPECT_FALSE(sees("until"));
    tapClose();
    wait();
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}
