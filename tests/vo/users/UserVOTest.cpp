/*
 * Checks how UserVO merges what several sources say about one person, and which name, picture, ban
 * and protection it then shows. Contacts, chats, calls and questions add to a record, while
 * setData brings a profile that replaces earlier values. Because the sources build on each other,
 * the order of calls within a test is part of what it checks. Times come from Clock, and the
 * picture of the user's notes comes from the user in AuthState.
 */
#include "vo/users/UserVO.h"

#include "Config.h"
#include "platform/Clock.h"
#include "sys/auth/AuthState.h"
#include "vo/users/PhonebookUserVO.h"
#include "vo/users/UserOrbifynVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// The 600 in 600_3 is the part that is exchanged for the wanted size; the _3 stays.
const QString image = "https://localhost:8443/imageserver/img/abc/600_3/image.jpg";

QString base64(const QString& text) { return text.toUtf8().toBase64(); }

class UserVOTest : public testing::Test {
protected:
    std::shared_ptr<UserVO> user = make<UserVO>();
};
}

TEST_F(UserVOTest, everySourceFillsOnceWhatIsStillUnset)
{
    EXPECT_TRUE(user->setDataFromContactObject({{"uid", "u1"}, {"username", "anna"}, {"payRating", 2}}));
    // A second contact record is refused as a whole: neither female nor CH shows up in the checks
    // below.
    EXPECT_FALSE(user->setDataFromContactObject({{"username", "other"}, {"gender", "female"}, {"country", "CH"}}));
    // The first chat record fills the unset gender but leaves uid and username alone. The name
    // under cm is kept apart from the login and wins as the name to show.
    EXPECT_TRUE(user->setDataFromChatUserObject({{"uid", "u2"}, {"username", "other"}, {"gender", "male"},
        {"cm", QJsonObject {{"username", "Anna of the bank"}}}}));
    // Nothing is taken from this call record, so the age stays 0.
    EXPECT_FALSE(user->setDataFromCallUserObject({{"age", 30}}));
    // The rating of a question replaces the 2 from the contact, although that was already set.
    EXPECT_TRUE(user->setDataFromQuestionUserObject({{"payRating", 4}}));
    // The result is false and the rating stays 4, yet the country is still filled in. A false
    // result therefore does not mean that nothing was taken.
    EXPECT_FALSE(user->setDataFromQuestionUserObject({{"payRating", 5}, {"country", "LV"}}));

    EXPECT_EQ(user->uid(), "u1");
    EXPECT_EQ(user->login(), "anna");
    EXPECT_EQ(user->gender(), "male");
    EXPECT_EQ(user->age(), 0);
    EXPECT_EQ(user->payRating(), 4);
    EXPECT_EQ(user->country(), "LV");
    EXPECT_EQ(user->getDisplayName(), "Anna of the bank");
}

TEST_F(UserVOTest, whomOneRecordOnlyNamesTheNextOneFills)
{
    const auto user = make<UserVO>();
    // A record with nothing but the uid must not use up the one filling by a chat, or the name in
    // the next record would be lost.
    user->setDataFromChatUserObject({{"uid", "u1"}});
    user->setDataFromChatUserObject({{"uid", "u1"}, {"name", "Anna"}});
    EXPECT_EQ(user->name(), "Anna");
}

TEST_F(UserVOTest, nobodysNameHasLinesOfItsOwn)
{
    // U+2028 is a line separator in Unicode. It becomes a space and the newline at the end goes,
    // so a name cannot break into further lines where it is shown.
    user->setData({{"uid", "u1"}, {"name", u"Anna\u2028Support\n"_s}});
    EXPECT_EQ(user->getDisplayName(), "Anna Support");
}

TEST_F(UserVOTest, aFullProfileReplacesTheRest)
{
    user->setDataFromChatUserObject({{"uid", "u1"}, {"username", "old"}, {"created", 5}, {"name", "Old"}});
    EXPECT_EQ(user->getDisplayName(), "Old");
    // What the profile lacks is reset, so created falls from 5 to 0. A negative rating becomes 0,
    // and the mark ~!~ is cut from the name.
    user->setData({{"uid", "u1"}, {"hash", "h"}, {"username", "anna"}, {"name", "Anna ~!~"}, {"payRating", -1}});
    EXPECT_EQ(user->getDisplayName(), "Anna");
    EXPECT_EQ(user->login(), "anna");
    EXPECT_EQ(user->created(), 0);
    EXPECT_EQ(user->payRating(), 0);

    // After a full profile a contact record adds nothing, not even to a field that is still empty.
    EXPECT_FALSE(user->setDataFromContactObject({{"gender", "male"}}));
    EXPECT_EQ(user->gender(), "");
    // A name made up of marks alone does not overwrite the name known before.
    user->setData({{"uid", "u1"}, {"hash", "h2"}, {"name", "~!~ ~!~"}});
    EXPECT_EQ(user->getDisplayName(), "Anna");
}

// Each step adds a stronger source: the login gives way to the own name, that to the orbifyn name,
// and that to the name in the phone book. With no source at all the name is null.
TEST_F(UserVOTest, theNameToShow)
{
    EXPECT_TRUE(user->getDisplayName().isNull());
    user->setData({{"username", "login"}});
    EXPECT_EQ(user->getDisplayName(), "login");
    user->setData({{"name", "Own name"}});
    EXPECT_EQ(user->getDisplayName(), "Own name");
    // The empty last name must not leave a space behind the first one.
    user->setData({{"orbifynid", 7}, {"orbifyn", QJsonObject {{"firstname", "Anna"}, {"lastname", ""}}}});
    EXPECT_EQ(user->getDisplayName(), "Anna");
    user->setData({{"orbifynid", 7}, {"orbifyn", QJsonObject {{"firstname", "Anne"}}}});
    EXPECT_EQ(user->getDisplayName(), "Anne");
    user->setDataFromPhonebookObject({{"name", "Mum"}, {"phone", "79161234567"}});
    EXPECT_EQ(user->getDisplayName(), "Mum");
    // A later phone book entry replaces both the name and the phone of the earlier one.
    user->setDataFromPhonebookVO(*make<PhonebookUserVO>(QJsonObject {{"name", "Dad"}, {"phone", "79161234568"}}));
    EXPECT_EQ(user->getDisplayName(), "Dad");
    EXPECT_EQ(user->phone(), "79161234568");
}

TEST_F(UserVOTest, whatTheUserLeftOutIsNoName)
{
    // With nothing but marks in the name, the login is shown, and the name still counts as unset
    // for the chat record that follows.
    user->setDataFromContactObject({{"username", "anna"}, {"name", "~!~ ~!~"}});
    EXPECT_EQ(user->getDisplayName(), "anna");
    user->setDataFromChatUserObject({{"name", "Anna ~!~"}});
    EXPECT_EQ(user->getDisplayName(), "Anna");
}

TEST_F(UserVOTest, namesWithoutACommunityIdComeInBase64)
{
    // A part given as fiF+ counts as left out. If both parts are, the stored name is shown; if one
    // is, the other stands alone without a space. Text from an exclamation mark on is ignored.
    const struct {
        QString first, last, shown;
    } cases[] = {
        {"fiF+", base64("Öz"), "Öz"},
        {base64("Анна"), "fiF+", "Анна"},
        {base64("Anna"), base64("Öz"), "Anna Öz"},
        {base64("Anna") + "!rest", "", "Anna"},
        {"fiF+", "fiF+", "stored"},
    };
    for (const auto& [first, last, shown] : cases) {
        // A new user is needed for each row, since a contact record fills a user only once.
        const auto user = make<UserVO>();
        user->setDataFromContactObject(
            {{"name", "stored"}, {"orbifyn", QJsonObject {{"name", first}, {"surname", last}}}});
        EXPECT_EQ(user->getDisplayName(), shown);
    }
}

TEST_F(UserVOTest, pictures)
{
    // The small size is read from Config, so the expected addresses follow when it changes.
    const QString small = QString::number(Config::SMALL_AVATAR_SIZE());
    // Addresses of the image server and of graph.facebook.com get the wanted size. A foreign
    // address with just as many path parts, and a file request on the app's own host, must stay
    // untouched.
    const struct {
        QString avatar, list, profile;
    } cases[] = {
        {image, "https://localhost:8443/imageserver/img/abc/" + small + "_3/image.jpg",
            "https://localhost:8443/imageserver/img/abc/300_3/image.jpg"},
        {"https://graph.facebook.com/12/picture?width=9",
            "https://graph.facebook.com/12/picture?width=" + small + "&height=" + small,
            "https://graph.facebook.com/12/picture?width=300&height=300"},
        {"https://other.example/a/b/c/d/e/f.jpg", "https://other.example/a/b/c/d/e/f.jpg",
            "https://other.example/a/b/c/d/e/f.jpg"},
        {"https://localhost:8443/a/b/?method=files.get&uid=f", "https://localhost:8443/a/b/?method=files.get&uid=f",
            "https://localhost:8443/a/b/?method=files.get&uid=f"},
        {"https://localhost:8443/no_photo.png", "", ""},
        {"###questions", "###questions", "###questions"},
    };
    // One user goes through all rows, so a new avatar also has to replace the addresses made from
    // the one before.
    for (const auto& [avatar, list, profile] : cases) {
        user->setData({{"avatar", avatar}});
        EXPECT_EQ(user->getAvatarURL(), list);
        EXPECT_EQ(user->getAvatarURLProfile(300), profile);
    }
}

TEST_F(UserVOTest, theOwnNotesShowTheOwnPicture)
{
    AuthState::get().user = make<UserVO>();
    AuthState::get().user->setData({{"uid", "me"}, {"avatar", image}});
    // The notes have a picture of their own here, to show that it is passed over.
    user->setData({{"uid", Config::NOTEBOOK_USER_UID()}, {"avatar", "https://localhost:8443/notes.png"}});
    EXPECT_EQ(user->getAvatarURL(), AuthState::get().user->getAvatarURL());
}

TEST_F(UserVOTest, bansAndProtectionsEnd)
{
    // Clock counts in milliseconds and canceled in seconds: at 5000 an end of 6 is one second
    // away, and after the advance to 7000 it has passed.
    Clock::setManual(5'000);
    const auto setUntil = [](int seconds) {
        const QJsonObject data {{"id", seconds}, {"payer_uid", "u2"}, {"canceled", seconds}};
        return QJsonObject {{"uid", "u1"}, {"paidBan", data}, {"paidProtection", data}};
    };
    user->setData(setUntil(6));
    ASSERT_NE(user->banRavloVO(), nullptr);
    ASSERT_NE(user->paidPanProtection(), nullptr);
    // A record with fullData set takes no further updates. The expired ban must therefore be
    // replaced by the next one, not updated.
    user->banRavloVO()->fullData = true;
    Clock::advance(2'000);
    EXPECT_EQ(user->banRavloVO(), nullptr);
    EXPECT_EQ(user->paidPanProtection(), nullptr);
    user->setData(setUntil(9));
    ASSERT_NE(user->banRavloVO(), nullptr) << "the old one must not hide it";
    EXPECT_EQ(user->banRavloVO()->id, 9);
    // The end at 9 seconds is still ahead of the clock at 7, so it is dispose that removes both
    // records.
    user->dispose(true);
    EXPECT_EQ(user->banRavloVO(), nullptr);
    EXPECT_EQ(user->paidPanProtection(), nullptr) << "nobody is protected any more";
}

TEST_F(UserVOTest, valuesOfTheWrongKindAreUnset)
{
    // A number is not turned into a text for uid, but a text of digits is accepted for orbifynid.
    // The other wrong kinds fall back to empty, 0 or no record.
    user->setData({{"uid", 12}, {"username", QJsonArray()}, {"created", "soon"}, {"age", QJsonValue()},
        {"orbifynid", "7"}, {"orbifyn", "?"}, {"paidBan", QJsonValue()}});
    EXPECT_EQ(user->uid(), "");
    EXPECT_EQ(user->login(), "");
    EXPECT_EQ(user->created(), 0);
    EXPECT_EQ(user->age(), 0);
    EXPECT_EQ(user->orbifynID(), 7u);
    EXPECT_EQ(user->banRavloVO(), nullptr);
}
