/*
 * Checks how company records sort out their staff, departments and entry points, and how members
 * and entry points turn raw values into phone numbers and picture addresses. The session matters
 * here: its uid tells which member is the user, and its key becomes part of the address of a
 * picture.
 */
#include "vo/company/CompanyVO.h"

#include "platform/Settings.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "vo/company/CompanyMemberVO.h"

#include <QJsonArray>
#include <gtest/gtest.h>

namespace {
// A member without a name still adds a separator, so a trailing space in the result shows that
// such a member is in the list.
QString namesOf(const std::vector<std::shared_ptr<MemberVO>>& members)
{
    QStringList names;
    for (const auto& member : members)
        names += member->name;
    return names.join(' ');
}

// The names are out of order and u3 has none, so that sorting and leaving out can be seen.
const QJsonArray staff {QJsonObject {{"uid", "u1"}, {"name", "max"}}, QJsonObject {{"uid", "me"}, {"name", "I"}},
    QJsonObject {{"uid", "u2"}, {"name", "Anna"}}, QJsonObject {{"uid", "u3"}}};
}

TEST(CompanyVOTest, theUserStandsApartFromTheOthers)
{
    AuthState::get().uid = "me";
    const auto company = make<CompanyVO>(QJsonObject {{"m", staff}, {"dep", QJsonArray {QJsonObject {{"id", 4}}}},
        {"ep", QJsonArray {QJsonObject {{"ep", 30}, {"visibility", "visible"}}, QJsonObject {{"ep", 31}}}}});
    EXPECT_EQ(company->me->name, "I");
    EXPECT_EQ(namesOf(company->members), "max Anna ");
    EXPECT_EQ(company->getDepByID(4)->id, 4);
    EXPECT_EQ(company->getDepByID(5), nullptr);

    // The list starts with an entry of id -1 that is not in the data. Entry point 30 follows as it
    // is marked visible; 31 has no such mark and is left out.
    const auto choices = company->getEntryPoints();
    ASSERT_EQ(choices.size(), 2u);
    EXPECT_EQ(choices[0]->id, -1);
    EXPECT_EQ(choices[1]->id, 30);

    // Unlike the company, the directory sorts by name and drops the nameless u3.
    const auto directory = make<CompanyMemberVO>(QJsonObject {{"members", staff}});
    EXPECT_EQ(directory->me->name, "I");
    EXPECT_EQ(namesOf(directory->members()), "Anna max");
}

TEST(EntryPointVOTest, aPictureAddsNoFieldsToTheRequest)
{
    AuthState::get().key = "secret";
    EXPECT_TRUE(make<EntryPointVO>(QJsonObject {{"ep", 1}, {"ava", ""}})->avatarURL().isNull());
    // The picture id is escaped, so its & and = stay inside uid and cannot add a second method to
    // the request.
    EXPECT_EQ(make<EntryPointVO>(QJsonObject {{"ava", "a&method=files.remove"}})->avatarURL(),
        "https://localhost:8443/?method=files.get&key=secret&uid=a%26method%3Dfiles.remove&type=image");
}

TEST(MemberVOTest, phones)
{
    const auto phoneOf = [](const QJsonValue& phone) { return make<MemberVO>(QJsonObject {{"phone", phone}})->phone; };
    // The number is given in the encoded form of getBaseNumber and must come back as its plain
    // digits.
    EXPECT_EQ(phoneOf(Crypter::getBaseNumber(79161234567)), "79161234567");
    EXPECT_TRUE(phoneOf("?!").isNull());
    EXPECT_TRUE(phoneOf(QJsonValue()).isNull());
}

TEST(MemberVOTest, pictures)
{
    // Addresses on the app's own host and on graph.facebook.com move to https, and the latter also
    // loses what follows the slash in its query. Foreign hosts stay as they are, and the no_photo
    // picture counts as none.
    for (const auto& [avatar, url] : {std::pair {"http://localhost:8443/a.png", "https://localhost:8443/a.png"},
             {"http://graph.facebook.com/12/picture?a=1/more", "https://graph.facebook.com/12/picture?a=1"},
             {"http://other.example/a/b/c.png", "http://other.example/a/b/c.png"}, {"http://x/no_photo.png", ""}})
        EXPECT_EQ(make<MemberVO>(QJsonObject {{"avatar", avatar}})->avatarURL(), url);
    // A server on this machine may do without encryption.
    Settings::set("WEB_HOST", "http://localhost:8080/");
    const QString unchanged = "http://localhost:8080/a.png";
    EXPECT_EQ(make<MemberVO>(QJsonObject {{"avatar", unchanged}})->avatarURL(), unchanged);
}
