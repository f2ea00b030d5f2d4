/*
 * Checks how a typed phone number and the chosen country code become the number shown, the
 * national number sent and, where the prefix says so, another country.
 */
#include "screens/auth/LoginPhone.h"

#include <gtest/gtest.h>

TEST(LoginPhoneTest, whatPeopleTypeAndWhatIsSent)
{
    struct Case {
        const char* typed;
        const char* code;
        const char* shown;
        const char* national;
        // Null where the chosen country stays.
        const char* otherCode = nullptr;
    };
    // With 41 chosen, "0791234567" is sent without its zero, while 33 keeps it. "0012125550123"
    // carries the prefix 1, which replaces the chosen 44.
    for (const Case& c : {
             Case {"791234567", "41", "791234567", "791234567"},
             {"0041791234567", "41", "791234567", "791234567"},
             {"0791234567", "41", "0791234567", "791234567"},
             {"0612345678", "33", "0612345678", "0612345678"},
             {"375291234567", "375", "375291234567", "291234567"},
             {"4917612345678", "49", "4917612345678", "17612345678"},
             {"7912345678", "7", "7912345678", "7912345678"},
             {"89161234567", "7", "89161234567", "9161234567"},
             {"0012125550123", "44", "2125550123", "2125550123", "1"},
             {"0018765550123", "1876", "5550123", "5550123"},
             {"001234", "41", "001234", nullptr},
             {"1234", "41", "1234", nullptr},
         }) {
        const LoginPhone phone = LoginPhone::read(c.typed, c.code);
        EXPECT_EQ(phone.shown, c.shown) << c.typed;
        EXPECT_EQ(phone.national, QString(c.national)) << c.typed;
        // A null QString equals an empty one, so the comparison above can't tell them apart.
        EXPECT_EQ(phone.national.isNull(), !c.national) << c.typed;
        EXPECT_EQ(phone.country ? phone.country->phoneCode : QString(), QString(c.otherCode)) << c.typed;
    }
}
