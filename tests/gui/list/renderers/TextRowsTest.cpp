/*
 * Gives simple rows such as links, countries, currencies and contacts to one List and checks the
 * texts they show. shown() sets the rows with their renderer, lets frames pass and returns the
 * texts of the stage, which are mostly compared as a whole, so that a missing, additional or
 * misplaced text is noticed too. The mark on a searched text is no text, so the last test counts
 * pixels instead.
 */
#include "data/CountriesData.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "data/SelectorItemData.h"
#include "data/Value.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListCountry.h"
#include "gui/list/renderers/ListDropdown.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/list/renderers/ListPhonebook.h"
#include "gui/list/renderers/ListSimpleText.h"
#include "platform/Pixels.h"
#include "support/StageTest.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/PhonebookUserVO.h"

#include <QJsonObject>

class TextRowsTest : public StageTest {
protected:
    TextRowsTest()
    {
        stage().addChild(list->view());
        list->setWidthAndHeight(400, 600);
    }
    ~TextRowsTest() override { list->dispose(); }

    QStringList shown(const List::Rows& rows, RendererClass renderer)
    {
        list->setData(rows, renderer);
        frames();
        return texts();
    }

    const std::shared_ptr<List> list = make<List>("Texts");
};

TEST_F(TextRowsTest, showTheirRecords)
{
    // A link reads its label as markup, and without a label it shows its number.
    EXPECT_EQ(shown({make<LinkRow>("<b>Copy</b>", 3), make<LinkRow>("", 4)}, rendererOf<ListLink>),
        QStringList({"Copy", "4"}));
    // A currency row takes the same tag literally.
    EXPECT_EQ(shown({make<TextValue>("<b>"), make<SelectorItemData>("EUR", QJsonValue())}, rendererOf<ListPayCurrency>),
        QStringList({"<b>", "EUR"}));
    const auto country = make<Country>("Austria", "AT", "AUT", "43");
    EXPECT_EQ(shown({country}, rendererOf<ListDropdown>), QStringList({"Austria"}));
    EXPECT_EQ(shown({make<SectionTitle>("A"), country}, rendererOf<ListCountry>), QStringList({"A", "+43", "Austria"}));
    EXPECT_LT(list->getItemByNum(0)->height(), list->getItemByNum(1)->height());
}

TEST_F(TextRowsTest, aLongReasonFitsASmallPhone)
{
    pose("android", 240, {480, 800});
    list->setWidthAndHeight(368, 600); // in the popup of a paid ban
    const auto reason = make<SelectorItemData>("Ich halte diese Person nicht aus", QJsonValue());
    reason->selected = true;
    // The full label is expected, so a text cut short or ended with dots would not pass.
    EXPECT_EQ(shown({reason}, rendererOf<ListSimpleText>), QStringList(reason->label));
}

TEST_F(TextRowsTest, aSearchedTextIsMarkedWhereItStands)
{
    // Draws the row into a picture of its own and counts the pixels that have exactly the colour
    // of the mark. Blended edges are left out, which does no harm, as the tests only ask for none
    // or some.
    const auto redPixels = [this](const QString& searched) {
        const auto entry = make<PhonebookUserVO>(QJsonObject {{"name", "Anna"}, {"phone", "41791234567"}});
        shown({make<ContactSearchVO>(searched, entry)}, rendererOf<ListPhonebook>);
        int count = 0;
        const auto row = list->getItemByNum(0);
        Pixels picture(row->width(), row->height());
        picture.draw(*row->liView());
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                count += picture.pixel(x, y) == (0xFF000000 | AppTheme::RED_MEDIUM);
        return count;
    };
    EXPECT_EQ(redPixels("x"), 0);
    EXPECT_EQ(redPixels(""), 0);
    // Capitals find "Anna" as well, and "79" is found in the middle of the number, while an empty
    // search marks nothing.
    EXPECT_GT(redPixels("ANN"), 0);
    EXPECT_GT(redPixels("79"), 0);
}
