#include "utils/isolated.h"

#include <gtest/gtest.h>

TEST(IsolatedTest, noNameTurnsTheWordsAroundIt)
{
    const struct {
        QString name;
        QString within;
    } cases[] = {
        {"Zoë Müller", "Zoë Müller"},
        {"Мария", "Мария"},
        {u"محمد"_qs, u"\u2068محمد\u2069"_qs},
        {u"שרה Cohen"_qs, u"\u2068שרה Cohen\u2069"_qs},
        {u"\U0001E900\U0001E901"_qs, u"\u2068\U0001E900\U0001E901\u2069"_qs}, // Adlam
        {u"Anna\u202E"_qs, u"\u2068Anna\u2069"_qs},
        {u"\u2069\u2067Anna"_qs, u"\u2068Anna\u2069"_qs},
        {u"\u2068محمد\u2069"_qs, u"\u2068محمد\u2069"_qs}, // once is enough
        {u"Anna\nAmount:\u20281.00"_qs, "Anna Amount: 1.00"},
        {u"محمد\u2029"_qs, u"\u2068محمد \u2069"_qs},
        {QString(), QString()},
    };
    for (const auto& [name, within] : cases)
        EXPECT_EQ(isolated(name), within) << name.toStdString();
}
