/*
 * Checks the drawing helpers of UI by measuring the bitmaps they return: sizes, single pixels and
 * the boxes of the texts on them. Several expected widths come from UI::getTextField(), a shared
 * field that still holds the last text drawn, so it has to be read straight after the call it
 * belongs to. The UITableTest cases only look up icons and flags or trim strings.
 */
#include "gui/lightbox/UI.h"

#include "Config.h"
#include "platform/Picture.h"
#include "support/StageTest.h"
#include "sys/assets/makeIcon.h"

#include <cmath>

class UITest : public StageTest {
protected:
    // Finds the first text that contains the given one, so a piece such as "..." is enough. If
    // there is none, the test is marked as failed but runs on with an empty box.
    static QRectF boxOf(const ImageBitmapData& bitmap, const QString& text)
    {
        for (const SeenText& seen : bitmap.texts())
            if (seen.text.contains(text))
                return seen.box;
        ADD_FAILURE() << "no text " << qPrintable(text);
        return {};
    }

    static std::shared_ptr<Node> icon(int side) { return make<Picture>(make<Pixels>(side, side, false)); }
};

TEST_F(UITest, aTextTakesTheRoomThatItsAutoSizeGives)
{
    TextLook look {.text = "word", .width = 300, .multiline = false};
    const int narrow = UI::renderText(look)->width();
    // By default the bitmap shrinks to the text plus 4; AutoSize::Center keeps the full 300.
    EXPECT_EQ(narrow, UI::getTextField()->textWidth() + 4);
    look.autoSize = AutoSize::Center;
    EXPECT_EQ(UI::renderText(look)->width(), 300);

    EXPECT_EQ(UI::renderText({.text = QString()}), nullptr);
    EXPECT_GE(UI::renderText({})->height(), 1);
}

TEST_F(UITest, aLongTextIsCutWithDots)
{
    const auto bitmap = UI::renderText({
        .text = "a text that is much too long",
        .width = 120,
        .height = 40,
        .multiline = false,
        .autoSize = AutoSize::None,
        .truncate = true,
    });
    EXPECT_TRUE(UI::getTextField()->text().endsWith("..."));
    // 116 is the width of 120 less the 4 that the field adds around its text.
    EXPECT_LE(UI::getTextField()->textWidth(), 116);
    EXPECT_EQ(bitmap->rect(), QRect(0, 0, 120, 40));
}

TEST_F(UITest, theStyleOfOneTextDoesNotReachTheNext)
{
    const TextLook look {.text = "plain", .width = 300, .multiline = false};
    // The same look is drawn before and after a heavily styled text; comparing the PNG bytes
    // catches a bold, italic or other setting left behind in the shared field.
    const QByteArray before = UI::renderText(look)->toPng();
    UI::renderTextShadowedUnderline({.text = "1234", .bold = true, .wordWrap = true, .isItalic = true, .isPass = true});
    EXPECT_EQ(UI::renderText(look)->toPng(), before);
}

TEST_F(UITest, aShadowedTextIsReadInTheShadowColour)
{
    const TextLook look {
        .text = "IIII",
        .width = 300,
        .multiline = false,
        .bold = true,
        .fontSize = 40,
        .textColor = 0x0000FF,
        .isTransparent = true,
    };
    const auto bitmap = UI::renderTextShadowed(look, {.shadowColor = 0xFF0000, .shadowYOffset = 3});
    EXPECT_GE(bitmap->height(), UI::getTextField()->height()) << "the tails of letters are cut";

    const QRect letters = bitmap->visibleBox();
    const int x = letters.left() + 4;
    // The shadow colour lies on top and the text colour shows 3 pixels lower: in the middle of a
    // stem the pixel is red, just above the lower edge it is blue.
    EXPECT_EQ(bitmap->pixel(x, letters.center().y()), 0xFFFF0000);
    EXPECT_EQ(bitmap->pixel(x, letters.bottom() - 1), 0xFF0000FF);
}

TEST_F(UITest, theLargestFontThatFitsIsTaken)
{
    const TextLook look {.text = "Caller", .width = 300, .height = 40, .fontSize = 60};
    EXPECT_LE(UI::renderTextByHeightWithMinMaxFontSize(look, 10)->height(), 40);
    const double size = UI::getTextField()->format().size;
    EXPECT_GT(size, 20);
    EXPECT_EQ(UI::renderTextByHeightWithMinMaxFontSize(look, 55)->height(), 40);
}

TEST_F(UITest, aChipIsAsWideAsItsContent)
{
    const auto chip = UI::renderTextPlane(
        {.text = "Chip", .width = 1, .multiline = false}, {.icon = icon(20), .isIconCenter = true});
    // The width of 1 in the look does not bind: a text 30 wide makes a chip of 30 + 4 + 40 + 20 =
    // 94.
    EXPECT_EQ(chip->width(), UI::getTextField()->textWidth() + 4 + (20 + 20) + 20);
    EXPECT_EQ(chip->height(), UI::getTextField()->textHeight() + 4);
}

TEST_F(UITest, aRowsTextStandsClearOfItsIcons)
{
    pose("android", 480);
    const double column = 0.6 * Config::FINGER_SIZE();
    const TextLook look {.text = "Row", .width = 400, .multiline = false, .align = Align::Left};
    const RowFrame icons {.icon = icon(10), .icon2 = icon(10)};
    EXPECT_NEAR(boxOf(*UI::renderSettingsText(look, icons), "Row").left(), column + 2, 1);
    EXPECT_GE(boxOf(*UI::renderSettingsTextAdvanced(look, icons), "Row").left(), column);

    const int iconWidth = 30;
    const auto row = UI::renderSettingsButtonCustomPositions({
        .width = 400,
        .height = 80,
        .title = {"A title that is far too long for its row", 0, 30},
        .rightText = TextFieldSettings {"12", 0, 30},
        .textPosition = 50,
        .iconRight = icon(iconWidth),
    });
    const QRectF right = boxOf(*row, "12");
    // The right text ends where the margin before the icon begins, and the title must end to the
    // left of that text. Looking for "..." also proves that the title was cut, as boxOf() fails
    // otherwise.
    EXPECT_NEAR(right.right(), 400 - iconWidth - Config::MARGIN(), 3);
    EXPECT_LT(boxOf(*row, "...").right(), right.left());
}

TEST_F(UITest, anAccentMovesNoTitle)
{
    pose("android", 320);
    const auto bottom = [](const QString& title) {
        const auto row = UI::renderSettingsButtonCustomPositions({.width = 400, .height = 80, .title = {title, 0, 30}});
        return boxOf(*row, title).bottom();
    };
    // Neither an accent above a capital nor the lack of tall letters may shift the lower edge of
    // the text box.
    for (const char* title : {"\u00DCber den Kanal", "\u00C5land", "new"})
        EXPECT_NEAR(bottom(title), bottom("Channel"), 1) << title;
}

TEST_F(UITest, aTitleIsCutToItsBar)
{
    const QString title = "A title of some length";
    const int whole = UI::renderTopBarTitle(title, 10'000)->width();
    const int smaller = whole * 9 / 10;
    EXPECT_EQ(UI::renderTopBarTitle(title, smaller)->texts().at(0).text, title) << "first it shrinks";
    EXPECT_LE(UI::renderTopBarTitle(title, smaller)->width(), smaller);
    // At nine tenths of its width the title is still whole; just under three quarters it loses
    // letters instead. Missing by a pixel or by 60, it must keep more than 10 characters, dots
    // included, of its 22.
    const int smallest = whole * 3 / 4;
    for (const int missing : {1, 2, 3, 60}) {
        const auto cut = UI::renderTopBarTitle(title, smallest - missing);
        const QString text = cut->texts().at(0).text;
        EXPECT_TRUE(text.endsWith("...")) << missing;
        EXPECT_GT(text.size(), 10) << missing;
    }
    EXPECT_EQ(UI::renderTopBarTitle(title, 5)->texts().at(0).text, "...");
    EXPECT_EQ(UI::renderTopBarTitle("", 100)->rect(), QRect(0, 0, 1, 1));
    EXPECT_EQ(UI::renderTopBarDialogTitle(QString(), 100), nullptr);
}

TEST_F(UITest, captionsLieOnTheFaceOfRaisedButtons)
{
    const auto button = UI::renderButton({.text = "Go", .width = 100, .height = 40, .sideColor = 0x112233});
    // The face ends near y 32 and the side colour follows, so the caption is centred at 16 and not
    // at 20, half the whole height.
    EXPECT_NEAR(boxOf(*button, "Go").center().y(), 16, 1.5);
    EXPECT_EQ(button->pixel(50, 31), 0xFFFFFFFF);
    EXPECT_EQ(button->pixel(50, 33), 0xFF112233);

    ButtonLook look {
        .text = "Go", .height = 40, .icon = icon(20), .bottomOffset = 34, .horizontalPadding = 15, .autoSize = true};
    const auto tall = UI::renderButtonWithIcon(look);
    // The offset is added below: 40 + 34 = 74, and the caption stays where it was. In the width,
    // 10 is the gap between icon and text.
    EXPECT_EQ(tall->height(), 74);
    EXPECT_EQ(tall->width(), 15 + 20 + 10 + UI::getTextField()->width() + 15);
    EXPECT_NEAR(boxOf(*tall, "Go").center().y(), 16, 1.5);

    const auto wrapped = UI::renderButtonWithIcon(
        {.text = "Go wherever you want to be", .width = 200, .height = 80, .icon = icon(20)});
    EXPECT_GE(boxOf(*wrapped, "Go wherever you want to be").left(), 30);
    EXPECT_LE(boxOf(*wrapped, "Go wherever you want to be").right(), 200);
}

TEST_F(UITest, eachCornerOfADialogButtonHasItsOwnRadius)
{
    const auto seen = [](const DialogButtonLook& look) {
        const auto button = UI::renderDialogButton(look);
        QString corners;
        // One pixel in from each corner, clockwise from the top left. With a radius of 12 the
        // arc's centre is (12, 12), about 15 away from that pixel, which is therefore transparent
        // and gives a dot.
        for (const QPoint corner : {QPoint(1, 1), {98, 1}, {98, 38}, {1, 38}})
            corners += button->pixel(corner.x(), corner.y()) >> 24 ? 'x' : '.';
        return corners;
    };
    EXPECT_EQ(seen({.topLeftRadius = 12}), ".xxx");
    EXPECT_EQ(seen({.topRightRadius = 12}), "x.xx");
    EXPECT_EQ(seen({.bottomRightRadius = 12}), "xx.x");
    EXPECT_EQ(seen({.bottomLeftRadius = 12}), "xxx.");
    const auto framed = UI::renderDialogButton({.borderColor = 0x0000FF});
    for (const QPoint side : {QPoint(0, 20), {50, 0}, {99, 20}, {50, 39}})
        EXPECT_NE(framed->pixel(side.x(), side.y()), 0xFFFFFFFF) << side.x() << ' ' << side.y();
}

TEST_F(UITest, checkBoxes)
{
    const int side = int(0.6 * Config::FINGER_SIZE());
    const auto empty = UI::renderCheckBox({});
    const auto checked = UI::renderCheckBox({.check = true});
    EXPECT_EQ(empty->rect(), QRect(0, 0, side, side));
    EXPECT_EQ(empty->pixel(side / 2, side / 2), 0xFFEBEBEB);
    EXPECT_EQ(checked->pixel(side / 2, side / 2), 0xFFD23A2C);
    EXPECT_EQ(checked->pixel(side / 5, side / 5), 0xFFEBEBEB);
    EXPECT_NEAR(int(empty->pixel(0, 0) >> 24), 77, 2);
}

TEST_F(UITest, aSnapshotShowsTheObjectAsItStands)
{
    const auto box = make<Sprite>();
    box->graphics().beginFill(0xFF0000);
    box->graphics().drawRect(0, 0, 5.2, 5.3);
    box->setScale(2);
    UI::colorize(*box, 0x00FF00);
    const auto bitmap = UI::getSnapshot(box, "box");
    // 5.2 and 5.3 doubled are 10.4 and 10.6, rounded to 10 and 11.
    EXPECT_EQ(bitmap->rect(), QRect(0, 0, 10, 11));
    EXPECT_EQ(bitmap->pixel(8, 8), 0xFF00FF00);
    EXPECT_EQ(UI::getSnapshot(nullptr), nullptr);

    const auto parent = make<Sprite>();
    parent->addChild(box);
    // With false the object stays on its parent after it is drawn; by default, as below, it is
    // taken off and its graphics are emptied.
    EXPECT_EQ(UI::renderAsset(box, 53, 53, false)->height(), 53);
    EXPECT_EQ(box->parent(), parent);
    UI::renderAsset(box, 20, 20);
    EXPECT_EQ(box->parent(), nullptr);
    EXPECT_TRUE(box->graphics().isEmpty());
}

TEST_F(UITest, fitting)
{
    // The ratios are 100 / 200 = 0.5 and 100 / 100 = 1; the smaller makes the object fit, the
    // larger makes it cover.
    EXPECT_EQ(UI::getMinScale(200, 100, 100, 100), 0.5);
    EXPECT_EQ(UI::getMaxScale(200, 100, 100, 100), 1);
}

TEST_F(UITest, whatIsDestroyedIsFreedOnce)
{
    const auto bitmap = make<ImageBitmapData>("picture", 10, 10);
    const auto picture = make<Picture>(bitmap);
    stage().addChild(picture);
    UI::destroy(picture);
    UI::destroy(picture);
    UI::destroy(nullptr);
    EXPECT_TRUE(bitmap->isDisposed());
    EXPECT_EQ(picture->parent(), nullptr);

    const auto source = make<ImageBitmapData>("source", 10, 10);
    // 10 * 2.55 = 25.5 loses its fraction. The source lives on unless the last argument is true.
    EXPECT_EQ(UI::scaleManual(source, 2.55)->width(), 25);
    EXPECT_FALSE(source->isDisposed());
    UI::scaleManual(source, 2, true);
    EXPECT_TRUE(source->isDisposed());
}

TEST_F(UITest, lettersStandInTheMiddleOfTheirAvatar)
{
    const auto square = UI::renderLetterAvatar("A", 16, 20.5, 0x336699);
    const auto disc = UI::renderLetterAvatar2("A", 16, 20.5, 0x336699);
    EXPECT_EQ(square->rect(), QRect(0, 0, 41, 41));
    EXPECT_NEAR(boxOf(*square, "A").center().x(), 20.5, 1);
    EXPECT_NEAR(boxOf(*square, "A").center().y(), 20.5, 1);
    // The superellipse is fuller than the disc.
    EXPECT_EQ(square->pixel(6, 6), 0xFF336699);
    // The centre of pixel (5, 5) is 15 off the middle both ways, 21.2 in all, and so outside the
    // radius of 20.5.
    EXPECT_NE(disc->pixel(5, 5) >> 24, 0xFFu);
}

TEST_F(UITest, iconsOfTheStripAreTheCallers)
{
    const auto icon = UI::getIconByFrame(20, 50, 50, "close");
    EXPECT_EQ(icon->name(), "UI.getIconByFrame.close");
    EXPECT_FALSE(icon->visibleBox().isEmpty());
    // The caller owns the icon: disposing of it must spoil neither the next one from here nor one
    // from makeIcon().
    icon->dispose();
    EXPECT_FALSE(UI::getIconByFrame(20, 50, 50)->isDisposed());
    EXPECT_FALSE(makeIcon(IconId::StripClose, 50, 50)->isDisposed());
}

TEST(UITableTest, paymentsAndCurrencies)
{
    // Some texts match twice, and then a reversal wins over a fee and a fee over a deposit.
    // "deposit" counts only as the entire text, so "deposits" finds nothing.
    const std::pair<const char*, IconId> types[] = {
        {"Reversed fee", IconId::TransactionReverse},
        {"deposit fee", IconId::TransactionFee},
        {"deposit", IconId::TransactionDeposit},
        {"ORDER OF PREPAID CARD", IconId::TransactionPrepaidCard},
        {"deposits", IconId::None},
        {"", IconId::None},
    };
    for (const auto& [type, icon] : types)
        EXPECT_EQ(UI::getIconByType(type), icon) << type;
    const std::pair<const char*, IconId> currencies[] = {
        {"EUR", IconId::FlagEUR}, {"CHZ", IconId::FlagCHZ}, {"eur", IconId::FlagNeutral}, {"XXX", IconId::FlagNeutral}};
    for (const auto& [currency, flag] : currencies)
        EXPECT_EQ(UI::getFlagByCurrency(currency), flag) << currency;
}

TEST(UITableTest, texts)
{
    EXPECT_TRUE(UI::isEmpty(" \t\r\n"));
    EXPECT_TRUE(UI::isEmpty(QString()));
    EXPECT_FALSE(UI::isEmpty(" a "));
    EXPECT_EQ(UI::trim(" \t a b \r\n"), "a b");
    // trim() leaves a form feed alone, while trimRight() takes it away.
    EXPECT_EQ(UI::trim("\f "), "\f");
    EXPECT_EQ(UI::trim("  "), "");
    EXPECT_EQ(UI::trimRight(" a \f"), " a");
}
