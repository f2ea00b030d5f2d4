/*
 * Runs the provider against a fake server and writes down the image ids and events it tells as one
 * line of words. A known list is told at once, and a user object that already had its list hears
 * the server's newer one too. A fresh user object for whom a list is stored hears just that, and
 * the server's answer shows up the next time.
 */
#include "sys/contentProvider/OrbifynImagesListContentProvider.h"

#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/php/FakeApi.h"
#include "sys/store/Store.h"
#include "vo/users/UserVO.h"

namespace {
class OrbifynImagesTest : public StageTest {
protected:
    OrbifynImagesTest()
    {
        Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
        Settings::set("URL_IMAGE", "https://pictures.example/imageserver/img/");
        answer(R"([{"image_id":"a1","text":"Boat"},{"image_id":"a2"}])");
    }

    void answer(const QByteArray& data) { api.answer = R"({"status":{"error":false},"data":)" + data + "}"; }

    // What the provider tells, one word after the other, until the server has answered.
    QString told(const std::shared_ptr<UserVO>& user)
    {
        const auto provider = make<OrbifynImagesListContentProvider>();
        QString text;
        provider->setData(user);
        provider->S_COMPLETE().add(bound(provider.get(), [&] {
            // The address splits at its slashes into "https:", nothing, the host, "imageserver",
            // "img" and then the id, so the id is field 5.
            for (const auto& image : provider->getResult())
                text += image->getURL().section('/', 5, 5) + ' ';
            text += "complete ";
        }));
        provider->S_ERROR().add(bound(provider.get(), [&] { text += "error "; }));
        provider->execute();
        const auto before = api.requests.size();
        // An error may come without a request, so it ends the wait too. The short wait after it
        // catches what is told late, such as a second "complete".
        untilTrue([&] { return api.requests.size() > before || text == "error "; }, 3);
        untilTrue([] { return false; }, 0.2);
        provider->dispose();
        return text;
    }

    static std::shared_ptr<UserVO> person(int communityId = 7)
    {
        const auto user = make<UserVO>();
        user->setData({{"uid", "u1"}, {"orbifynid", communityId}});
        return user;
    }

    FakeApi api {};
};
}

TEST_F(OrbifynImagesTest, tellsTheServersListOnceAndThenWhatIsKnown)
{
    const auto user = person();
    EXPECT_EQ(told(user), "a1 a2 complete ");
    answer(R"([{"image_id":"b1"}])");
    EXPECT_EQ(told(user), "a1 a2 complete b1 complete ");
    // Another start of the app: the stored list now, the server's the next time.
    answer(R"([{"image_id":"c1"}])");
    EXPECT_EQ(told(person()), "b1 complete ");
    EXPECT_EQ(told(person()), "c1 complete ");
}

TEST_F(OrbifynImagesTest, tellsOfErrors)
{
    EXPECT_EQ(told(nullptr), "error ");
    EXPECT_EQ(told(person(0)), "error ");
    // An answer without an error mark still fails when its data is no list: null here, an object
    // below.
    answer("null");
    EXPECT_EQ(told(person(8)), "error ");
    answer(R"({"a":1})");
    EXPECT_EQ(told(person(8)), "error ");
}
