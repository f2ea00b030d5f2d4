/*
 * Checks buttons that draw their text into a bitmap: how their size follows the text and its
 * limits, and which texts they show for a given value. The drawn texts are read back from the
 * bitmap, so no pixels need comparing. Fields draw nothing until they have a width, which is why
 * the tests set a size before they read texts.
 */
#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDButton.h"
#include "gui/button/DDCardButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/RectangleButton.h"
#include "gui/button/RoundedButton.h"
#include "support/StageTest.h"

class DrawnButtonsTest : public StageTest {
protected:
    static QStringList textsOf(const BitmapButton& button)
    {
        QStringList texts;
        // A button not yet drawn has no bitmap and yields an empty list.
        if (button.currentBitmapData())
            for (const SeenText& seen : button.currentBitmapData()->texts())
                texts += seen.text;
        return texts;
    }
};

TEST_F(DrawnButtonsTest, aRoundedButtonFollowsItsTextWithinTheLimits)
{
    const auto button = make<RoundedButton>(RoundedLook {.label = "Yes"});
    button->draw();
    EXPECT_EQ(button->getHeight(), 58);
    EXPECT_EQ(button->height(), 58);
    const double natural = button->width();

    button->setSizeLimits(200, 300);
    button->draw();
    EXPECT_EQ(button->width(), 200);
    // When the limits cross, the upper one wins: 200 and 100 give a width of 100.
    button->setSizeLimits(200, 100);
    button->draw();
    EXPECT_EQ(button->width(), 100);
    EXPECT_FALSE(button->isTextCropped());
    // setValue() redraws by itself, so no draw() follows; the text is cropped and the width stays
    // at the limit.
    button->setValue("A much longer answer");
    EXPECT_TRUE(button->isTextCropped());
    EXPECT_EQ(button->width(), 100);
    // Zeros lift the limits, and setValue() without an argument brings the label "Invite", which
    // is wider than "Yes".
    button->setSizeLimits(0, 0);
    button->setValue();
    EXPECT_GT(button->width(), natural);
    EXPECT_EQ(textsOf(*button), QStringList {"Invite"});
}

TEST_F(DrawnButtonsTest, cardsAndAccountsAreShownMasked)
{
    const auto card = make<DDCardButton>(nullptr);
    const auto account = make<DDAccountButton>(nullptr);
    struct Case {
        std::shared_ptr<DropDownField> field;
        QJsonValue value;
        QStringList texts;
    };
    const QJsonObject own {{"masked", "5412340000001234"}, {"ccy", "EUR"}, {"available", "1250.50"}};
    // Same card as above with a longer balance, which leaves less room: the number shrinks from
    // four groups to its last four digits.
    const QJsonObject rich {{"masked", "5412340000001234"}, {"ccy", "EUR"}, {"available", "1234567890.50"}};
    // This number has 17 digits, and ".... 1234" shows the 13th to 16th of them, not the last
    // four.
    const QJsonObject prepaid {{"number", "54123400000012345"}, {"currency", "CHF"}, {"available", 70}};
    const auto wallet = [](const char* balance, const char* number, QJsonValue iban = {}) {
        return QJsonObject {{"BALANCE", balance}, {"ACCOUNT_NUMBER", number}, {"IBAN", iban}, {"CURRENCY", "EUR"}};
    };
    // The two fields are reused from case to case, so a value must also replace what the one
    // before it left. Accounts show the end of their number: 13 digits leave "90123", 16 leave
    // "0018", and 8 leave nothing but the dots. With an empty number the IBAN is used, as its
    // first and last four characters.
    for (const Case& one : {
             Case {card, {}, {"Choose..."}},
             Case {card, "Any card", {"Any card"}},
             Case {card, own, {"5412 3400 0000 1234", "1250.50  EUR"}},
             Case {card, rich, {".... 1234", "1234567890.50  EUR"}},
             Case {card, prepaid, {".... 1234", "70  CHF"}},
             Case {card, QJsonObject {{"number", "1234"}, {"currency", "EUR"}}, {"1234", "  EUR"}},
             Case {card, QJsonObject {{"number", 0}}, {"Issue new prepaid card"}},
             Case {account, {}, {"Choose..."}},
             Case {account, wallet("1500.25", "1234567890123"), {".... 90123", "1500.25  EUR"}},
             Case {account, wallet("1234567890123.25", "2003004005000018"), {".... 0018", "1234567890123.25  EUR"}},
             Case {account, wallet("1500", "12345678"), {"....", "1500  EUR"}},
             Case {account, wallet("0.00", "", "CH9300762011623852957"), {"CH93....2957", "0.00  EUR"}},
         }) {
        one.field->setValue(one.value);
        one.field->setSize(440, 56);
        QStringList texts = textsOf(*one.field);
        // Blanks around the texts do not count: a card without a balance is expected as "  EUR"
        // and compared as "EUR".
        for (QString& text : texts)
            text = text.trimmed();
        QStringList expected = one.texts;
        for (QString& text : expected)
            text = text.trimmed();
        EXPECT_EQ(texts, expected) << one.texts.join('|').toStdString();
        EXPECT_EQ(one.field->width(), 440);
    }
}

TEST_F(DrawnButtonsTest, anEmptyFieldShowsThePlaceholder)
{
    const auto field = make<DDFieldButton>(nullptr);
    // A width of 0 draws nothing, whatever the height.
    field->setSize(0, 50);
    EXPECT_FALSE(field->currentBitmapData());
    field->setSize(300, 50);
    EXPECT_EQ(textsOf(*field), QStringList {"Choose..."});
    EXPECT_EQ(field->value(), DDFieldButton::placeholder());
    field->setValue("EUR");
    EXPECT_EQ(textsOf(*field), QStringList {"EUR"});
    // An empty string counts as no value, so value() returns the placeholder again, as it did
    // before anything was set.
    field->setValue("");
    EXPECT_EQ(field->value(), DDFieldButton::placeholder());

    const auto filter = make<DDButton>(nullptr);
    filter->setText("All");
    // The text is kept until a size arrives, and the first drawing then shows it.
    EXPECT_FALSE(filter->currentBitmapData());
    filter->setSize(300, 50);
    EXPECT_EQ(textsOf(*filter), QStringList {"All"});
    filter->updateDefaultLabel();
    EXPECT_EQ(textsOf(*filter), QStringList {"Choose..."});
}

TEST_F(DrawnButtonsTest, aBarGrowsWithItsText)
{
    const auto bar = make<RectangleButton>("Ok", 0xCD3F43);
    bar->setWidth(300);
    const int oneLine = bar->getHeight();
    bar->setValue("A text that does not fit into one line of the bar");
    // The width is fixed at 300, so a longer text wraps and adds height.
    EXPECT_GT(bar->getHeight(), oneLine);
    EXPECT_EQ(bar->width(), 300);
}
