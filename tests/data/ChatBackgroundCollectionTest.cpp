/*
 * Looks backgrounds up by their stored text id, and checks that near misses find nothing.
 */
#include "data/ChatBackgroundCollection.h"

#include <gtest/gtest.h>

TEST(ChatBackgroundCollectionTest, storedIdsFindTheirPicture)
{
    const BackgroundModel* last = ChatBackgroundCollection::getBackground("15");
    ASSERT_TRUE(last);
    EXPECT_EQ(last->big, IconId::CHAT_BACK_9);
    EXPECT_EQ(last->invertedColor, 0xFFFFFFu);

    // Ids match as text: "01" is not 1.
    for (const char* unknown : {"0", "16", "01", ""})
        EXPECT_FALSE(ChatBackgroundCollection::getBackground(unknown)) << unknown;
}
