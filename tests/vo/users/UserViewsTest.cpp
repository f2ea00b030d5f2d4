/*
 * Checks the views of a user that chats, contacts and the phone book hold. Views with the same uid
 * share one UserVO, which lives until the last of them is disposed, so a change or a release
 * through one view touches the others. The tests keep a pointer to the shared record to look at it
 * after a view has let go.
 */
#include "Config.h"
#include "data/screenAction/IScreenAction.h"
#include "sys/auth/AuthState.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(ChatUserVOTest, whoWritesInSecretHidesHisPicture)
{
    const auto member = make<ChatUserVO>(
        QJsonObject {{"uid", "u1"}, {"name", "Anna"}, {"avatar", "https://other.example/1.png"}, {"anonym", true}});
    EXPECT_EQ(member->avatarURL(), "###secret");
    EXPECT_TRUE(member->role().isNull());
    EXPECT_FALSE(member->isChatOwner() || member->isChatModerator());
    // The picture is hidden, not dropped, so it is back as soon as the secret ends.
    member->setSecret(false);
    EXPECT_EQ(member->avatarURL(), "https://other.example/1.png");
}

TEST(ChatUserVOTest, aDisposedMemberIsNobody)
{
    const auto member = make<ChatUserVO>(QJsonObject {{"uid", "u1"}, {"name", "Anna"}, {"role", "owner"}});
    const auto other = make<ChatUserVO>(QJsonObject {{"uid", "u1"}});
    // Held here because a disposed member no longer leads to its user.
    const auto user = member->userVO();
    EXPECT_EQ(other->userVO(), user);

    member->dispose();
    member->dispose();
    EXPECT_EQ(member->uid(), "");
    EXPECT_EQ(member->name(), "");
    EXPECT_EQ(other->name(), "Anna") << "the second dispose() took the use of somebody else";
    // This was the last use, so now the shared record itself must be disposed.
    other->dispose();
    EXPECT_TRUE(user->disposed);
}

TEST(ChatUserVOTest, newsOfABanReachTheSharedRecord)
{
    const auto member = make<ChatUserVO>(QJsonObject {{"uid", "u1"}});
    // An explicit null is valid news and means no ban.
    member->update({{"paidBan", QJsonValue()}});
    EXPECT_EQ(member->userVO()->banRavloVO(), nullptr);
    // The end, 2e9 seconds, lies in the year 2033, so the ban does not run out during the test.
    const QJsonObject ban {{"id", 1}, {"canceled", 2e9}, {"payer_uid", "u2"}, {"days", 3}};
    member->update({{"paidBan", ban}});
    ASSERT_NE(member->userVO()->banRavloVO(), nullptr);
    EXPECT_EQ(member->userVO()->banRavloVO()->days, 3);
}

TEST(ContactVOTest, theOwnNotesAreNamedAfterTheUserAndOpenTheirChat)
{
    const QJsonObject notes {{"uid", Config::NOTEBOOK_USER_UID()}, {"username", "notes"}};
    EXPECT_EQ(make<ContactVO>(notes)->name(), "notes");

    AuthState::get().user = make<UserVO>();
    AuthState::get().user->setData({{"name", "Anna"}});
    const auto contact = make<ContactVO>(notes);
    // Once the session has a user, his name takes the place of the username of the notes.
    EXPECT_EQ(contact->name(), "(Me) Anna");
    EXPECT_EQ(contact->orbifynName(), "");
    ASSERT_NE(contact->action(), nullptr);
    EXPECT_EQ(TextValue::of(contact->action()->getAdditionalData()), Config::NOTEBOOK_USER_UID());
}

TEST(ContactVOTest, nobody)
{
    const auto nobody = make<ContactVO>();
    EXPECT_EQ(nobody->uid(), "");
    // NaN means that there is no user at all, while 0 means a user without a known phone.
    EXPECT_TRUE(std::isnan(nobody->getPhone()));
    EXPECT_EQ(make<ContactVO>(QJsonObject {{"uid", "u1"}})->getPhone(), 0);
}

TEST(PhonebookUserVOTest, entriesOfOnePersonEndInOneRecord)
{
    const auto mum = make<PhonebookUserVO>(QJsonObject {{"name", "Mum"}, {"phone", "79161234567"}});
    const auto anna = make<PhonebookUserVO>(QJsonObject {{"name", "Anna"}, {"phone", "79161234567"}});
    // An equal phone alone does not join two entries; that takes a match with a uid.
    EXPECT_NE(mum->userVO(), anna->userVO());
    EXPECT_EQ(mum->uid(), "");

    const QJsonObject match {{"uid", "u1"}, {"username", "anna"}};
    mum->addInfo(match);
    // The record that anna holds before her match is kept, to see that it is disposed when she
    // moves to the shared one.
    const auto unmatched = anna->userVO();
    anna->addInfo(match);
    EXPECT_EQ(mum->userVO(), anna->userVO());
    EXPECT_TRUE(unmatched->disposed);
    EXPECT_EQ(anna->uid(), "u1");
    // The shared record already had its name from the first entry, so anna now shows Mum too.
    EXPECT_EQ(anna->name(), "Mum");
    EXPECT_EQ(anna->phone(), "79161234567");

    // An entry is matched once; a different uid later on changes nothing.
    anna->addInfo({{"uid", "u2"}});
    EXPECT_EQ(anna->uid(), "u1");
    mum->dispose();
    EXPECT_EQ(anna->uid(), "u1");
}
