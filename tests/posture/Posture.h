#pragma once

#include "support/AppTest.h"

#include <QImage>

// The phone of a signed-in user, on which the rows are played one after the other. Which one it is says POSTURE_PHONE.
class Phone : public AppTest {
public:
    static Phone& current();

    // What rows use.
    using AppTest::centre;
    using AppTest::drag;
    using AppTest::frames;
    using AppTest::move;
    using AppTest::press;
    using AppTest::pressKey;
    using AppTest::release;
    using AppTest::seconds;
    using AppTest::sees;
    using AppTest::stage;
    using AppTest::takeFingers;
    using AppTest::tap;
    using AppTest::texts;
    using AppTest::type;
    using AppTest::until;
    using AppTest::untilTrue;
    void tell(const QString& lines) { server.tell(lines); }
    void hold(const QString& text);
    void scrollTo(const QString& text); // on a phone that lies on its side it is further down
    void scrollToTop();
    void openTab(int number); // of the home screen, from the left
    void openChat(const QString& uid); // with its messages
    void openServers(); // the choice between the payments servers, until one is chosen
    void openPayments();
    void closeDialogs(); // news of the bank, too
    // Nothing moves but a caret, and no answer is awaited. False when something goes on moving.
    bool rest(double moment = 0.02);

    void signOut(); // as far as the login; goHome() signs in again
    void goHome();
    void lay(bool lying);

private:
    Phone();
    void TestBody() override {}
    void signIn();
    void hearForeigners();
    void followPhone();
    bool moves();

    bool m_isLying = false;
    QImage m_seen {}; // during a call
};

// A screen, dialog or overlay.
struct Posture {
    const char* name;
    // From the home screen of a signed-in user. It finds its way without English words: the phone may be German.
    std::function<void(Phone& phone)> open;
    // What is wanted otherwise: words of the complaint, and the reason.
    struct Wanted {
        const char* complaint;
        const char* reason;
    };
    std::vector<Wanted> wanted {};
    bool isDesktopOnly = false;
};

inline void PrintTo(const Posture& row, std::ostream* out) { *out << row.name; }

// Plays one group of rows:
//
//     INSTANTIATE_TEST_SUITE_P(people, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
class PostureTest : public testing::TestWithParam<Posture> {
public:
    template <std::size_t count> static auto all(const Posture (&rows)[count])
    {
        known().insert(known().end(), std::begin(rows), std::end(rows));
        return testing::ValuesIn(rows);
    }
    // Of all groups.
    static std::vector<Posture>& known()
    {
        static std::vector<Posture> rows;
        return rows;
    }
    static std::string nameOf(const testing::TestParamInfo<Posture>& row) { return row.param.name; }
};
