/*
 * Pins down in which order a Signal calls its callbacks and what may happen to it in the middle of
 * a call. Each Listener appends its letter to a log, so the string from heard() tells both who was
 * called and when. A Listener's then runs right after its letter is noted, which lets a test add,
 * remove, free, throw or call again from inside invoke(). The last tests turn to Callback and
 * Answer.
 */
#include "sys/signals/Signal.h"

#include <gtest/gtest.h>

namespace {
// Notes what it hears, and may do something at that moment.
class Listener : public Object {
public:
    Listener(QString& log, char name)
        : log(log)
        , name(name)
    {
    }
    void hear()
    {
        log += QLatin1Char(name);
        if (then)
            then();
    }
    QString& log;
    char name;
    std::function<void()> then {};
};

class SignalTest : public testing::Test {
protected:
    std::shared_ptr<Listener> listener(char name) { return make<Listener>(log, name); }
    static Callback<> of(const std::shared_ptr<Listener>& listener) { return bind<&Listener::hear>(listener.get()); }
    QString heard()
    {
        log.clear();
        signal.invoke();
        return log;
    }

    QString log {};
    Signal<> signal {"SignalTest.signal"};
    std::shared_ptr<Listener> a = listener('a');
    std::shared_ptr<Listener> b = listener('b');
    std::shared_ptr<Listener> c = listener('c');
};
}

TEST_F(SignalTest, newestFirstAndEachRemoveTurnsTheOrder)
{
    // The second a is a duplicate and is not added again, hence a count of 3.
    for (const auto& one : {a, b, c, a})
        signal.add(of(one));
    EXPECT_EQ(signal.callBacksCount(), 3);
    EXPECT_EQ(heard(), "cba");
    signal.remove(of(b));
    EXPECT_EQ(heard(), "ac");
    // b is already gone, yet this remove still turns the order, from "ac" to "ca".
    signal.remove(of(b));
    EXPECT_EQ(heard(), "ca");
}

TEST_F(SignalTest, changesWithinACall)
{
    for (const auto& one : {a, b, c})
        signal.add(of(one));
    const auto late = listener('l');
    c->then = [&] {
        signal.remove(of(b)); // not reached yet: must not hear it
        signal.add(of(late));
        signal.remove(of(a));
        signal.add(of(a)); // removed and added again: gone
        EXPECT_EQ(signal.callBacksCount(), 3);
    };
    // c is the newest and runs first. Its changes silence b and a for the rest of this call, and l
    // has to wait for the next one.
    EXPECT_EQ(heard(), "c");
    c->then = nullptr;
    EXPECT_EQ(heard().size(), 2);
    EXPECT_TRUE(log.contains('l') && log.contains('c')) << log.toStdString();
}

TEST_F(SignalTest, anEndedListenerHearsNothing)
{
    for (const auto& one : {a, b, c})
        signal.add(of(one));
    c->then = [&] {
        // The fixture's pointer is the last owner of b, as the copies in the loop's list are gone.
        // The signal must not keep b alive or call it.
        b.reset();
        Object::freeEnded();
    };
    EXPECT_EQ(heard(), "ca");
    EXPECT_EQ(signal.callBacksCount(), 2);
}

TEST_F(SignalTest, aSignalMayEndWithinItsCall)
{
    auto own = std::make_unique<Signal<>>();
    own->add(of(a));
    own->add(of(b));
    // The signal is freed while b runs, but the call under way still goes on to a.
    b->then = [&] { own.reset(); };
    own->invoke();
    EXPECT_EQ(log, "ba") << "freed, but not disposed";

    log.clear();
    own = std::make_unique<Signal<>>();
    own->add(of(a));
    own->add(of(b));
    int depth = 0;
    // The outer call notes b and calls again. The inner one notes b, frees the signal and notes a,
    // then the outer one goes on to a: "bbaa".
    b->then = [&] { ++depth == 1 ? own->invoke() : own.reset(); };
    own->invoke();
    EXPECT_EQ(log, "bbaa") << "the same from a call within its call";

    log.clear();
    signal.add(of(a));
    signal.add(of(b));
    // Unlike freeing, dispose() ends the call at once, so a is not reached, and later additions
    // are ignored.
    b->then = [&] { signal.dispose(); };
    EXPECT_EQ(heard(), "b");
    signal.add(of(c));
    EXPECT_EQ(heard(), "");
}

TEST_F(SignalTest, anErrorDoesNotLeaveItCalling)
{
    signal.add(of(a));
    a->then = [&] {
        signal.add(of(b));
        throw std::runtime_error("oops");
    };
    EXPECT_THROW(signal.invoke(), std::runtime_error);
    a->then = nullptr;
    // b was added just before the throw. It is heard only if the signal knows that the failed call
    // is over.
    EXPECT_EQ(heard(), "ba");
}

TEST_F(SignalTest, disabled)
{
    signal.add(of(a));
    signal.disable(true);
    // A disabled signal still accepts callbacks. It just calls none until it is enabled again.
    signal.add(of(b));
    EXPECT_EQ(heard(), "");
    signal.disable(false);
    EXPECT_EQ(heard(), "ba");
}

TEST(CallbackTest, whoeverIsCalledMayTakeLess)
{
    Signal<int, QString> signal;
    const auto owner = make<Listener>(*new QString, 'x');
    int number = 0;
    QString text;
    // Each callback takes as many leading arguments as it declares: the first only the 7, the
    // second both, and hear() none.
    signal.add(bound(owner.get(), [&](int value) { number = value; }));
    signal.add(bound(owner.get(), [&](int, const QString& value) { text = value; }));
    signal.add(bind<&Listener::hear>(owner.get()));
    signal.invoke(7, QStringLiteral("seven"));
    EXPECT_EQ(number, 7);
    EXPECT_EQ(text, "seven");
    EXPECT_EQ(owner->log, "x");
}

TEST(CallbackTest, aCallMayReplaceItsOwnCallback)
{
    QString log;
    const auto owner = make<Listener>(log, 'x');
    Callback<> callback;
    callback = bound(owner.get(), [&callback, &log, text = QString("long enough for the heap"), count = 0]() mutable {
        // The second run clears the callback and then still reads text and count, so the running
        // function must outlive its replacement. The third call finds nothing to run.
        if (++count == 2)
            callback = nullptr;
        log += text + QString::number(count);
    });
    for (int i = 0; i < 3; ++i)
        callback();
    EXPECT_EQ(log, "long enough for the heap1long enough for the heap2");
}

TEST(CallbackTest, anAnswerComesOnce)
{
    int calls = 0;
    const Answer<int> answer([&] { ++calls; });
    // Copies share one state: once answer has been called, copy does nothing and tests as false.
    const Answer<int> copy = answer;
    answer(1);
    copy(2);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(copy);
}
