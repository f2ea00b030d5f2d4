/*
 * Has the server refuse requests in the running app and waits for the notice on the screen, once
 * with the server's own reason and once for a lost connection.
 */
#include "langs/Lang.h"
#include "support/AppTest.h"
#include "sys/auth/Auth.h"
#include "sys/categories/CategoryManager.h"
#include "sys/channelsManager/ChannelsManager.h"

namespace {
// What the user waits for, and what the server may refuse.
struct Wish {
    const char* method;
    // A plain function pointer, so the lambdas below can't capture anything.
    void (*ask)();
};
const Wish wishes[] = {
    {"question.getCategories", &CategoryManager::loadAllCategories},
    {"profile.setShowRating", [] { Auth::setShowRating(false); }},
    {"irc.getBans", [] { ChannelsManager::getBannedUsers("c1"); }},
};

class TellFailureTest : public AppTest {};
}

TEST_F(TellFailureTest, nobodyWaitsForWhatWasRefused)
{
    start();
    signIn();
    ASSERT_TRUE(until("Partner"));
    for (const Wish& wish : wishes) {
        // The method's name in the reason keeps an earlier notice from passing for this one.
        const QString reason = QStringLiteral("Not for ") + wish.method;
        server.tell("fail " + QString(wish.method) + " some.01 " + reason);
        wish.ask();
        EXPECT_TRUE(until(reason)) << wish.method;
        // This notice reads the same for each wish, so it must be gone before the next round.
        server.tell("fail " + QString(wish.method) + " io");
        wish.ask();
        EXPECT_TRUE(until(Lang::alertProvideInternetConnection)) << wish.method;
        seconds(5); // until the notice has gone
    }
}
