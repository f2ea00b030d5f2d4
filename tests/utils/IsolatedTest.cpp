/*
 * Checks that a name put into a sentence cannot change the direction or the lines of the words
 * around it.
 */
#include "utils/isolated.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(IsolatedTest, noNameTurnsTheWordsAroundIt)
{
    // Names with right-to-left letters or direction marks come out between one pair of U+2068 and
    // U+2069, their own marks removed. Line breaks become spaces.
    const struct {
        QString name;
        QString within;
    } cases[] = {
        {"Zoë Müller", "Zoë Müller"},
        {"Мария", "Мария"},
        {u"محمد"_s, u"\u2068محمد\u2069"_s},
        {u"שרה Cohen"_s, u"\u2068שרה Cohen\u2069"_s},
        {u"\U0001E900\U0001E901"_s, u"\u2068\U0001E900\U0001E901\u2069"_s}, // Adlam
        {u"Anna\u202E"_s, u"\u2068Anna\u2069"_s},
        {u"\u2069\u2067Anna"_s, u"\u2068Anna\u2069"_s},
        {u"\u2068محمد\u2069"_s, u"\u2068محمد\u2069"_s}, // once is enough
        {u"Anna\nAmount:\u20281.00"_s, "Anna Amount: 1.00"},
        {u"محمد\u2029"_s, u"\u2068محمد \u2069"_s},
        {QString(), QString()},
    };
    for (const auto& [name, within] : cases)
        EXPECT_EQ(isolated(name), within) << name.toStdString();
}
