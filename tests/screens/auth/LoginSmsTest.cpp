/*
 * Checks that only six digits followed by the app's own wording give a login code, whatever the
 * line breaks and capitals, and that other messages give an empty text.
 */
#include "screens/auth/LoginSms.h"

#include <gtest/gtest.h>

TEST(LoginSmsTest, onlyTheLoginMessageGivesACode)
{
    for (auto [message, code] : {
             std::pair {"123456 is your code for Morvane", "123456"},
             {"123456\nis your code\nfor morvane Tandem", "123456"},
             {"1234567 is your code for Morvane", ""},
             {"12345 is your code for Morvane", ""},
             {"Your code for Morvane: 123456", ""},
             {"123456 is your code for another bank", ""},
         })
        EXPECT_EQ(LoginSms::codeIn(message), code) << message;
}
