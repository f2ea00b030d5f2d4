/*
 * Holds the texts a user sees for the errors of the server and of the connection. An error begins
 * with a code, and the same code may need other words depending on the place that asked, which is
 * the target.
 */
#include "sys/errors/ErrorLocalizer.h"

#include "langs/Lang.h"

#include <gtest/gtest.h>

namespace {
constexpr const char* missing = "Error!!!Needed phrase is missing in ErrorLocalizer.";
}

TEST(ErrorLocalizerTest, aPageInsteadOfAnAnswerIsNotForTheUser)
{
    EXPECT_EQ(ErrorLocalizer::withCode("que..07 Closed"), "Server Error: que..07 Closed");
    for (const auto text : {&ErrorLocalizer::withCode, &ErrorLocalizer::serversWords})
        EXPECT_EQ(text("Json error:  <html>"), "Server cannot respond");
}

TEST(ErrorLocalizerTest, textsByCodeAndPlace)
{
    // "prfl.02" is an unknown user in general but a phone that was not found for "findUser", and
    // "auth.02" has words for "AUTH" alone. Where the server's own words are shown, the first
    // eight characters are cut: "que..25 " goes with its space, "access08" leaves one.
    const struct {
        const char* error;
        const char* target;
        QString text;
    } cases[] = {
        {"io", "", Lang::alertProvideInternetConnection},
        {"", "", Lang::textError},
        {"sec", "", Lang::textError},
        {"Json error:  <html>", "", Lang::TEXT_SERVER_CANNT_RESPOND},
        {"core.02 Key expired", "", Lang::authKeyExpired},
        {"core.09 Banned", "", Lang::youAreBanned},
        {"refer10 In payments", "enterPromocodeTarget", Lang::alreadyInPayments},
        {"prfl.02 No user", "", Lang::unknownUser},
        {"prfl.02 No user", "findUser", Lang::phoneNotFound},
        {"prfl.03 Bad data", "AUTH", Lang::invalidInputData},
        {"prfl.03 Bad data", "findUser", Lang::wrongPhoneNumber},
        {"prfl.01 Not authorized", "findUser", Lang::notAuthorized},
        {"auth.02 Wrong code", "AUTH", Lang::wrongCode},
        {"auth.02 Wrong code", "", missing},
        {"sms..11 Limit", "findUser", missing},
        {"que..25 Too many questions", "", "Too many questions"},
        {"que..25", "", ""},
        {"access08 Not allowed", "", " Not allowed"},
    };
    for (const auto& [error, target, text] : cases) {
        EXPECT_EQ(ErrorLocalizer::getText(error, target), text) << error << " for " << target;
        // A null text compares equal to "", so the comparison above would not notice it.
        EXPECT_FALSE(ErrorLocalizer::getText(error, target).isNull()) << error;
    }
}
