#include "DialogTest.h"

#include "langs/Lang.h"
#include "platform/TextField.h"
#include "sys/dialogManager/DialogData.h"
#include "type/Screens.h"
#include "vo/PaymentsNewsVO.h"

#include <QImage>
#include <QInputMethodEvent>
#include <QJsonObject>

class AlertDialogTest : public DialogTest {
protected:
    void alert(DialogManager::Alert alert)
    {
        alert.callback = [this](int value) { answers += value; };
        DialogManager::alert(alert);
        wait();
    }
    QList<int> answers {};
};

TEST_F(AlertDialogTest, reportsOnceHowItWasAnswered)
{
    const QStringList four {"Save", "Later", "Never", "Help"};
    for (int i = 0; i < four.size(); ++i) {
        alert({.text = "Save it?", .buttons = four});
        tap(four[i]);
        EXPECT_FALSE(sees("Save it?"));
    }
    EXPECT_EQ(answers, (QList<int> {1, 2, 3, 4}));
    alert({.text = "Save it?"});
    tapClose();
    alert({.text = "Save it?"});
    back();
    alert({.text = "Save it?", .closeTimer = 2});
    seconds(1);
    EXPECT_EQ(answers.mid(4), (QList<int> {0, 0}));
    seconds(1);
    EXPECT_EQ(answers.mid(4), (QList<int> {0, 0, 0}));
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    EXPECT_EQ(mainScreen(), "AuthScreen");
}

TEST_F(AlertDialogTest, theMainButtonIsRightmostOrAtTheBottom)
{
    alert({.text = "Sure?", .buttons = {"Yes", "No"}});
    EXPECT_GT(centre("YES").x(), centre("NO").x());
    EXPECT_EQ(centre("YES").y(), centre("NO").y());
    back();
    alert({.text = "Sure?", .buttons = {"Delete it for everybody", "Only for me", "No"}});
    EXPECT_GT(centre("DELETE IT FOR EVERYBODY").y(), centre("ONLY FOR ME").y());
    EXPECT_GT(centre("ONLY FOR ME").y(), centre("NO").y());
}

TEST_F(AlertDialogTest, aLongTextScrollsAboveTheButtons)
{
    QString text;
    for (int i = 1; i <= 400; ++i)
        text += QString("Paragraph %1 of the terms.\n").arg(i);
    alert({.title = "Terms", .text = text, .buttons = {"Agree"}});
    EXPECT_LT(centre("AGREE").y(), stage().height());
    const QImage before = stage().image();
    drag({360, 900}, {360, 200});
    seconds(1);
    EXPECT_NE(stage().image(), before);
    tap("Agree");
    EXPECT_EQ(answers, QList<int> {1});
}

TEST_F(AlertDialogTest, aWordThatTheKeyboardStillHoldsBackIsAnAnswer)
{
    QStringList names;
    const auto data = make<DialogData>();
    data->buttons = {"Confirm"};
    data->callback = [&names](int, const QString& name) { names += name; };
    DialogManager::showDialog(Screens::EditUserNameDialog, data);
    wait();
    const auto buttonColour
        = [this] { return stage().image().pixelColor((centre("CONFIRM") + QPointF(0, 20)).toPoint()); };
    const QColor pale = buttonColour();
    stage().focus()->compose(QInputMethodEvent("Ann", {}));
    frames();
    const QColor ready = buttonColour();
    EXPECT_NE(ready, pale);
    stage().focus()->settle();
    frames();
    EXPECT_EQ(buttonColour(), ready);
    tap("Confirm");
    EXPECT_EQ(names, QStringList("Ann"));
}

TEST_F(AlertDialogTest, anAnswerMayOpenTheNextDialogButNoAlert)
{
    DialogManager::alert({.text = "First", .callback = [] { DialogManager::alert({.text = "Second"}); }});
    wait();
    tap("Ok");
    wait();
    EXPECT_TRUE(texts().isEmpty());

    const auto next = make<DialogData>();
    next->text = "Second";
    for (const bool byBackKey : {false, true}) {
        DialogManager::alert(
            {.text = "First", .callback = [next] { DialogManager::showDialog(Screens::ScreenAlertDialog, next); }});
        wait();
        byBackKey ? back() : tap("Ok");
        wait();
        EXPECT_TRUE(sees("Second"));
        tap("Ok");
        EXPECT_FALSE(DialogManager::hasOpenedDialog);
    }
}

TEST_F(AlertDialogTest, hearsTapsOnItsText)
{
    int taps = 0;
    alert({.title = "Title", .text = "Tap here", .onContentTap = bound(&stage(), [&taps] { ++taps; })});
    tap("Title");
    EXPECT_EQ(taps, 0);
    tap("Tap here");
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
}

TEST_F(DialogTest, aNoticeCanBeAcceptedOnATurnedPhone)
{
    QStringList answers;
    const auto open = [&answers] {
        const auto news = make<PaymentsNewsVO>(
            QJsonObject {{"id", 1}, {"header", "Terms"}, {"body", ""}, {"type", "Confirmation required"}});
        DialogManager::showWebViewDialog(
            news, [&answers](int, const QString& answer, const QString&) { answers += answer; });
    };
    open();
    wait();
    stage().resize({1280, 720});
    wait();
    const QPointF accept = centre(Lang::textAccept);
    EXPECT_LT(std::abs(accept.x() - 320), 10);
    EXPECT_LT(accept.y(), 720);
    tap(500, accept.y()); // was the other button's place
    wait();
    EXPECT_EQ(answers, QStringList("accept"));
}
