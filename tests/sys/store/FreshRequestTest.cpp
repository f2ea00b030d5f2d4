/*
 * Plays short scripts of wants, answers and lost connections against a FreshRequest, then checks
 * how many questions it asked and whether it counts as fresh. The request hands over a callback
 * with its question, and the fixture keeps these callbacks so that a later step can answer at
 * once, late or not at all. The connection belongs to the test server, which is why the
 * constructor signs in before a script runs.
 */
#include "sys/store/FreshRequest.h"

#include "support/EngineTest.h"
#include "sys/ws/WS.h"

namespace {
// Somebody wants the answer while the connection comes and goes.
class FreshRequestTest : public EngineTest {
protected:
    FreshRequestTest() { signIn(); }

    void play(QChar step)
    {
        // The newest question gets the answer, so a script must have caused one before; back() on
        // an empty vector is undefined.
        const auto answer = [this](FreshRequest::End end) { m_questions.back()(end); };
        if (step == 'w')
            m_request.want();
        else if (step == 'a')
            answer(FreshRequest::End::Answered);
        else if (step == 'r')
            answer(FreshRequest::End::Refused);
        else if (step == 'l')
            answer(FreshRequest::End::Lost);
        else if (step == 'o') // the answer to the first question
            m_questions.front()(FreshRequest::End::Answered);
        else if (step == '.')
            seconds(5);
        else
            reconnect(step == 'D');
    }
    void reconnect(bool wantsMeanwhile)
    {
        server.tell("drop");
        // The loss is awaited first, or the second wait could be met by the old connection.
        ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
        if (wantsMeanwhile)
            m_request.want();
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    }

    std::vector<FreshRequest::Answered> m_questions {};
    FreshRequest m_request {[this](const FreshRequest::Answered& answered) { m_questions.push_back(answered); }};
};
}

TEST_F(FreshRequestTest, eachConnectionIsAskedOnce)
{
    struct Case {
        const char* steps;
        size_t questions;
        bool isFresh;
    };
    // In "wda" the want asks once, the reconnect asks again and the answer goes to that second
    // question, hence 2 and fresh. "wdo" answers the first one instead, which no longer counts.
    const Case cases[] {
        {"wwaw", 1, true},
        {"wad", 1, false}, // nobody wants it yet
        {"wadwa", 2, true},
        {"Da", 2, true}, // asked before the connection came
        {"wda", 2, true}, // the connection broke before the answer
        {"wdo", 2, false}, // and the old answer is too old
        {"wdda", 3, true},
        {"wl.a", 2, true},
        {"wr.", 1, false},
        {"wrwa", 2, true},
    };
    for (const auto& [steps, questions, isFresh] : cases) {
        m_questions.clear();
        m_request = FreshRequest([this](const FreshRequest::Answered& answered) { m_questions.push_back(answered); });
        for (const QChar step : QString(steps))
            play(step);
        EXPECT_EQ(m_questions.size(), questions) << steps;
        EXPECT_EQ(m_request.isFresh(), isFresh) << steps;
    }
}
