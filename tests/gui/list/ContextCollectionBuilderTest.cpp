/*
 * Runs each combination of type, role and ban through the builder and compares the action types it
 * offers. The lists are compared as they stand, so the order of the actions counts too.
 */
#include "gui/list/ContextCollectionBuilder.h"

#include "support/StageTest.h"
#include "vo/users/ChatUserVO.h"

#include <QJsonObject>

class ContextCollectionBuilderTest : public StageTest {};

TEST_F(ContextCollectionBuilderTest, amongTheMembersOfAChannel)
{
    const struct {
        const char* type;
        const char* role;
        bool banned;
        QStringList actions;
    } cases[] = {
        {"user", "owner", false, {}},
        {"bot", "moderator", false, {"delete"}},
        {"user", "moderator", false, {"moderatorRemove"}},
        {"user", "user", false, {"moderator", "kick", "ban"}},
        {"user", "user", true, {}},
    };
    int number = 0;
    for (const auto& [type, role, banned, actions] : cases) {
        ++number;
        const auto user
            = make<ChatUserVO>(QJsonObject {{"uid", "u" + QString::number(number)}, {"type", type}, {"role", role}});
        user->banned = banned;
        QStringList found;
        for (const ContextAction& action : ContextCollectionBuilder::forChannelUser(*user))
            found += action.type;
        EXPECT_EQ(found, actions) << number;
        // The bool is compared as a number: the one banned case must offer exactly one action
        // here, the other four none. That banned case is also a plain user who gets no channel
        // actions.
        EXPECT_EQ(ContextCollectionBuilder::forBannedUser(*user).size(), banned);
    }
}
