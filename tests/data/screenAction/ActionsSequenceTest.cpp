/*
 * Runs sequences of small named steps and compares the story they write with the expected one. A
 * step writes its name and the data it got, a tilde when it is disposed, and the owner adds the
 * final result or reason. The order of the characters therefore proves the order of the calls.
 */
#include "data/screenAction/ActionsSequence.h"

#include "data/screenAction/ScreenAction.h"

#include <QStringList>

#include <gtest/gtest.h>

namespace {
QString story;

class Step : public BaseAction {
public:
    explicit Step(QString name)
        : name(std::move(name))
    {
    }
    // The name decides the ending: "bad" fails, "echo" passes its data on, "silent" succeeds with
    // nothing, "slow" stays open, and other names succeed with themselves.
    void execute() override
    {
        story += name + '(' + TextValue::of(data) + ')';
        if (name == "bad")
            fail(QStringLiteral("why"));
        else if (name == "echo")
            succeed(data);
        else if (name != "slow")
            succeed(name == "silent" ? nullptr : make<TextValue>(name));
    }
    void dispose() override
    {
        // Repeated calls leave one tilde.
        if (!disposed)
            story += '~';
        BaseAction::dispose();
    }
    void late() { succeed(); }
    QString name;
};

class Owner : public Object {
public:
    void onSuccess(const std::shared_ptr<Object>& result) { story += " done " + TextValue::of(result); }
    void onFail(const std::shared_ptr<Object>& reason) { story += " failed " + TextValue::of(reason); }

    std::shared_ptr<ActionsSequence> sequence(const QStringList& names)
    {
        const auto made = make<ActionsSequence>(bind<&Owner::onSuccess>(this), bind<&Owner::onFail>(this));
        for (const QString& name : names) {
            last = make<Step>(name);
            // Shows whether a step ran with its own data or with the result of the one before.
            last->setData(make<TextValue>("own"));
            made->addAction(last);
        }
        return made;
    }
    // Keeps the last step reachable after the sequence has let go of it.
    std::shared_ptr<Step> last {};
};
}

TEST(ActionsSequenceTest, resultsGoOnAndFailuresEnd)
{
    const auto owner = make<Owner>();
    struct Case {
        QStringList names;
        QString expected;
    };
    // After "silent" there is no result to hand on, so b keeps "own". When "bad" fails, c and d
    // never run but are disposed with it, which gives three tildes before the reason.
    for (const Case& c : {Case {{}, " done "}, {{"a", "silent", "b"}, "a(own)~silent(a)~b(own)~ done b"},
             {{"a", "echo"}, "a(own)~echo(a)~ done a"}, {{"a", "bad", "c", "d"}, "a(own)~bad(a)~~~ failed why"}}) {
        story.clear();
        const auto sequence = owner->sequence(c.names);
        sequence->execute();
        sequence->dispose();
        // A second call must add nothing to the story.
        sequence->dispose();
        EXPECT_EQ(story, c.expected);
    }
}

TEST(ActionsSequenceTest, nothingComesAfterItsEnd)
{
    const auto owner = make<Owner>();
    const auto sequence = owner->sequence({"slow"});
    story.clear();
    sequence->execute();
    sequence->dispose();
    // The step succeeds after the sequence was disposed, and the owner must not hear of it.
    owner->last->late();
    EXPECT_EQ(story, "slow(own)~");
}
