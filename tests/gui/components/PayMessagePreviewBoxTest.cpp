/*
 * Feeds texts of several lines to a preview box and checks which words it shows, how high it gets
 * and how often it reports an update. The label for an empty text, the tap area and a run of
 * widths are tried on the same box.
 */
#include "gui/components/PayMessagePreviewBox.h"

#include "Config.h"
#include "support/StageTest.h"
#include "sys/pointerManager/PointerManager.h"

#include <QStringList>

class PayMessagePreviewBoxTest : public StageTest {};

TEST_F(PayMessagePreviewBoxTest, showsThreeLinesOrTwoWithAnEnd)
{
    const auto box = make<PayMessagePreviewBox>();
    int updates = 0;
    box->updateCallback = bound(box.get(), [&updates] { ++updates; });
    box->setEmptyLabelText("Describe it");
    box->setViewWidth(400);
    stage().addChild(box);
    EXPECT_TRUE(sees("Describe it"));
    updates = 0;
    box->setEmptyLabelText("Describe the payment");
    EXPECT_EQ(updates, 0);
    box->setEmptyLabelText("Describe it");
    int taps = 0;
    PointerManager::addTap(box.get(), bound(box.get(), [&taps](PointerEvent&) { ++taps; }));
    tap(400 - Config::FINGER_SIZE(), 5);
    EXPECT_EQ(taps, 1) << "between text and icon";
    const double oneLine = box->height();

    // Three lines are joined whole, while of four the first two stay and get dots. An empty second
    // line adds neither words nor dots, and a text of blanks counts as empty.
    for (const auto& [text, shown] : {
             std::pair {" \n one\ntwo\nthree \n", "one two three"},
             std::pair {"one\ntwo  \nthree\nfour", "one two..."},
             std::pair {"one\n\nthree\nfour", "one"},
             std::pair {" \n ", "Describe it"},
         }) {
        updates = 0;
        box->setTextValue(text);
        EXPECT_EQ(updates, 1);
        EXPECT_EQ(texts().join('|').trimmed(), QString(shown)) << text;
    }
    EXPECT_EQ(box->height(), oneLine);

    box->setTextValue("one\ntwo");
    const double twoLines = box->height();
    QString words;
    for (int i = 0; i < 60; ++i)
        words += QString(1 + i % 7, 'w') + ' ';
    // Each width breaks the long text at another word, so the dots meet lines with more and with
    // less room left.
    for (int width = 300; width < 400; width += 5) {
        box->setViewWidth(width);
        box->setTextValue(words);
        EXPECT_EQ(box->height(), twoLines) << width << ": the dots make no third line";
    }
}
