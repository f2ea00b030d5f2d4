/*
 * Tests the common base of the payment forms with a small form on a bare stage, without a server
 * or a login. The form counts the taps that reach its callbacks, so a test can tell a tap that was
 * swallowed from one that was sent. The last test opens a web page over the form and needs the
 * separate web program.
 */
#include "screens/payments/PaymentsFormScreen.h"
#include "programs.h"

#include "Config.h"
#include "gui/button/DDFieldButton.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Settings.h"
#include "screens/payments/PaymentsPage.h"
#include "support/PageServer.h"
#include "support/StageTest.h"

#include <QFile>

namespace {
// The using declarations open drawView and setBusy to the tests, which call them from outside.
class DepositForm : public PaymentsFormScreen {
public:
    using PaymentsFormScreen::drawView;
    using PaymentsFormScreen::setBusy;

    // Read in layOut, so a change shows only after drawView or a new size.
    bool hasCurrency = true;
    int chosen = 0;
    int sent = 0;

protected:
    void createView() override
    {
        PaymentsFormScreen::createView();
        m_amountLabel = addLabel(Lang::textAmount);
        m_amount = make<Input>();
        m_amount->setParams("12.50", Input::MODE_DIGIT_DECIMAL);
        addField(m_amount);
        m_currencyLabel = addLabel(Lang::textCurrency);
        m_currency = make<DDFieldButton>(bound(this, [this] { ++chosen; }), "EUR");
        addField(m_currency);
        setMainButton(Lang::textProceed, bound(this, [this] { ++sent; }));
    }
    void layOut() override
    {
        const int top = put(m_amountLabel, leftHalf(), 20);
        int y = put(m_amount, leftHalf(), top);
        // A field that is not put in this pass must vanish. Nothing here hides it, that is left to
        // the base class.
        if (hasCurrency) {
            put(m_currencyLabel, rightHalf(), 20);
            // put returns where the next thing may begin. The button goes below the longer column:
            // with ends at 90 and 100 it starts at 120.
            y = std::max(y, put(m_currency, rightHalf(), top));
        }
        put(mainButton(), wholeRow(), y + 20);
    }

private:
    std::shared_ptr<TextField> m_amountLabel {};
    std::shared_ptr<TextField> m_currencyLabel {};
    std::shared_ptr<Input> m_amount {};
    std::shared_ptr<DDFieldButton> m_currency {};
};

class PaymentsFormScreenTest : public StageTest {
protected:
    // The form is created with the member below, before this body runs. It gets its size before it
    // is initialised, and is on the stage before it is activated.
    PaymentsFormScreenTest()
    {
        form->setInitialSize(480, 800);
        form->initScreen(nullptr);
        form->setWidthAndHeight(480, 800);
        stage().addChild(form->view());
        form->activateScreen();
        seconds(1);
    }
    ~PaymentsFormScreenTest() override { form->dispose(); }

    const std::shared_ptr<DepositForm> form = make<DepositForm>();
};
}

TEST_F(PaymentsFormScreenTest, nothingIsSentTwiceWhateverDialogsComeAndGo)
{
    tap("Proceed");
    tap("EUR");
    EXPECT_EQ(form->sent, 1);
    EXPECT_EQ(form->chosen, 1);
    form->setBusy(true);
    // As when a dialog opens and closes: the activation must not make a busy form usable again.
    form->deactivateScreen();
    form->activateScreen();
    tap("Proceed");
    tap("EUR");
    EXPECT_EQ(form->sent, 1);
    EXPECT_EQ(form->chosen, 1);
    form->setBusy(false);
    tap("Proceed");
    EXPECT_EQ(form->sent, 2);
}

TEST_F(PaymentsFormScreenTest, whatIsNotWantedIsGone)
{
    form->hasCurrency = false;
    form->drawView();
    // The new size causes another layout, which must not bring the unwanted field back.
    form->setWidthAndHeight(480, 700);
    frames(2);
    EXPECT_FALSE(sees("EUR") || sees("Currency"));
    form->hasCurrency = true;
    form->drawView();
    tap("EUR");
    EXPECT_EQ(form->chosen, 1);
}

TEST_F(PaymentsFormScreenTest, theWholeButtonCanBeScrolledTo)
{
    constexpr int height = 140;
    form->setWidthAndHeight(480, height);
    drag({470, height - 10}, {470, 5});
    seconds(1);
    // Half a finger below its centre the button ends, and that edge must be inside the form.
    EXPECT_LE(centre("Proceed").y() + Config::FINGER_SIZE() / 2, height);
}

TEST_F(PaymentsFormScreenTest, aDragThatBeginsOnTheButtonScrollsAndSendsNothing)
{
    const QPointF button = centre("Proceed");
    // Cuts the form off 5 below the button's centre, so the drag can start on the button while
    // there is something to scroll.
    form->setWidthAndHeight(480, int(button.y()) + 5);
    drag(button, {button.x(), 5});
    seconds(1);
    EXPECT_LT(centre("Proceed").y(), button.y());
    EXPECT_EQ(form->sent, 0);
}

TEST_F(PaymentsFormScreenTest, aPageClosesWhenItsAddressSaysSo)
{
    if (!QFile::exists(WEB_PROGRAM))
        GTEST_SKIP() << "built without the web page's program";
    Settings::set("WEB_PROGRAM", WEB_PROGRAM);
    PageServer pages;
    // The parameter close-webview=1 in the link's address is what makes the page close.
    pages.pages["/card"] = "<a href='/done?add_card&success=true&close-webview=1'>Done</a>";
    pages.pages["/done"] = "Thank you";
    QString end;
    const auto page = make<PaymentsPage>(bound(form.get(), [&end](const QString& address) { end = address; }));
    form->view()->addChild(page);
    page->setSize(480, 800);
    page->open({.url = pages.address("/card?id=1")});
    ASSERT_TRUE(until("Done", 30));
    EXPECT_TRUE(sees("CLOSE"));
    tap("Done");
    EXPECT_TRUE(untilTrue([&page] { return !page->isOpen(); }));
    // The callback is given the whole address, from which a form can read the outcome.
    EXPECT_TRUE(end.contains("success=true"));
    EXPECT_TRUE(pages.visits.contains("/done?add_card&success=true&close-webview=1")) << "the server must hear of it";
}
