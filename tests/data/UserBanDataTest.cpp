/*
 * Checks the text and the length of a ban, the text worked out from its two times and the length
 * from its chosen duration.
 */
#include "data/UserBanData.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(UserBanDataTest, durations)
{
    const auto ban = make<UserBanData>();
    EXPECT_EQ(ban->getDurationText(), "");
    ban->banCreatedTime = 1000;
    for (const auto& [hours, text] : {std::pair {1.0, "1 Hour"}, {24, "1 Day"}, {720, "1 Month"}, {0, "Permanent"},
             {48, "48 hours"}, {1.5, "1.5 hours"}}) {
        // For 1.5 hours the end is 1000 + 5400 = 6400.
        ban->banEndTime = 1000 + hours * 3600;
        EXPECT_EQ(ban->getDurationText(), text);
    }
    ban->duration = UserBanData::DURATION_MONTH;
    // In minutes: 720 hours * 60.
    EXPECT_EQ(ban->getDurationTime(), 43200);
    ban->duration = UserBanData::DURATION_PERMANENT;
    EXPECT_TRUE(std::isnan(ban->getDurationTime()));
}
