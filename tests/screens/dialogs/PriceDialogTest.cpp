#include "DialogTest.h"

#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/PayState.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/toastMessage/ToastMessage.h"

class PriceDialogTest : public DialogTest {
protected:
    PriceDialogTest()
    {
        const auto options = make<SystemOptionsVO>();
        options->currencyList = {"EUR", "CHF"};
        PayState::get().account.options = options;
    }
    ~PriceDialogTest() override { PayState::get().account.options = nullptr; }

    void openInvoice(const QString& amount = {})
    {
        const auto data = make<InvoiceDialogData>();
        data->buttons = {"Send", "Cancel"};
        data->amount = amount;
        data->onSend = [this](const InvoiceDialogData& invoice) {
            sent += QStringList {invoice.amount, invoice.currency, invoice.message}.join('|');
        };
        DialogManager::showAddInvoice({}, data);
        wait();
    }
    void openPuzzle(const QString& amount, const std::shared_ptr<ImageBitmapData>& image = {})
    {
        const auto data = make<PuzzleDialogData>();
        data->buttons = {"Send", "Cancel"};
        data->amount = amount;
        data->image = image;
        data->onSend = [this](const PuzzleDialogData& puzzle) {
            const QRect box = puzzle.image->rect();
            sent
                += QStringLiteral("%1|%2|%3x%4").arg(puzzle.amount, puzzle.currency).arg(box.width()).arg(box.height());
        };
        DialogManager::showAddPuzzle({}, data);
        wait();
    }
    void answerWith(const QString& button)
    {
        tap(button);
        wait();
    }
    QStringList sent {};
};

TEST_F(PriceDialogTest, theListOfCurrenciesKeepsWhatWasComposed)
{
    openInvoice();
    answerWith("Send");
    tap("Amount");
    type("7.5");
    back(); // closes the keypad
    wait();
    answerWith("EUR");
    answerWith("CHF");
    answerWith("CHF");
    tapClose(); // of the list
    wait();
    answerWith("Send");
    EXPECT_EQ(sent, QStringList("7.5|CHF|"));

    openInvoice("3");
    answerWith("EUR");
    back();
    wait();
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    openInvoice();
    EXPECT_FALSE(sees("CHF") || sees("3")) << "nothing is left of what was given up";
}

TEST_F(PriceDialogTest, theFieldInUseHasTheDialogToItselfWhereThereIsRoomForNoMore)
{
    openInvoice();
    stage().resize({1280, 720});
    tap("Amount");
    type("12");
    wait();
    ASSERT_TRUE(sees("12"));
    EXPECT_LT(centre("12").y(), centre("DONE").y());
    EXPECT_FALSE(sees("SEND"));
    back(); // closes the keypad
    wait();
    EXPECT_TRUE(sees("SEND") && sees("12"));
}

TEST_F(PriceDialogTest, whatIsAnAmount)
{
    struct Amount {
        const char* text;
        bool ofInvoice;
        bool ofPuzzle;
    };
    const auto picture = make<ImageBitmapData>("picture", 4, 3);
    for (const Amount& amount : std::vector<Amount> {{"5", true, true}, {"10.5", true, true}, {"0.50", true, true},
             {"1.0", true, true}, {".5", true, true}, {"5.", true, true}, {"05", true, false}, {"01.5", true, false},
             {"00.5", true, false}, {"1.00", true, false}, {"1.234", false, false}, {"", false, false},
             {"0", false, false}, {"0.0", false, false}, {".", false, false}}) {
        openInvoice(amount.text);
        answerWith("Send");
        EXPECT_EQ(!std::exchange(sent, {}).isEmpty(), amount.ofInvoice) << amount.text;
        openPuzzle(amount.text, picture);
        answerWith("Send");
        EXPECT_EQ(!std::exchange(sent, {}).isEmpty(), amount.ofPuzzle) << amount.text;
    }
}

TEST_F(PriceDialogTest, aPuzzleNeedsItsPicture)
{
    ToastMessage::setStage(&stage());
    for (const auto& [picked, taken] : std::vector<std::pair<QSize, QString>> {
             {{1200, 900}, "2|EUR|1200x900"}, {{1201, 400}, "2|EUR|1800x599"}, {{4000, 3000}, "2|EUR|1800x1350"}}) {
        openPuzzle("2");
        answerWith("Send");
        EXPECT_TRUE(sent.isEmpty()) << "no picture yet";
        PhotoGaleryManager::S_GALLERY_IMAGE_LOADED_PUZZLE.invoke(true, nullptr, "It can't be read");
        EXPECT_TRUE(until("It can't be read"));
        const auto picture = make<ImageBitmapData>("picked", picked.width(), picked.height());
        PhotoGaleryManager::S_GALLERY_IMAGE_LOADED_PUZZLE.invoke(true, picture, {});
        picture->disposeNow();
        wait();
        answerWith("Send");
        EXPECT_EQ(std::exchange(sent, {}), QStringList(taken));
    }
}
