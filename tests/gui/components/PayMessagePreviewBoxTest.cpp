#include "gui/components/PayMessagePreviewBox.h"

#include "support/StageTest.h"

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
    const double oneLine = box->height();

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
    for (int width = 300; width < 400; width += 5) {
        box->setViewWidth(width);
        box->setTextValue(words);
        EXPECT_EQ(box->height(), twoLines) << width << ": the dots make no third line";
    }
}
