#include "platform/Background.h"

#include "platform/Application.h"

#include <QCoreApplication>
#include <QThreadPool>

namespace {
constexpr int threadsAside = 2;

struct State {
    State();
    void waitForThreads();

    QThreadPool pool {};
    QThreadPool aside {};
    QObject events {}; // lives in the app's thread and takes the ends of jobs there
};

State& state()
{
    static auto* state = new State;
    return *state;
}

// What is under way uses libraries that are cleaned up when the process ends.
State::State()
{
    aside.setMaxThreadCount(threadsAside);
    qAddPostRoutine([] { state().waitForThreads(); });
}

void State::waitForThreads()
{
    aside.clear();
    pool.waitForDone();
    aside.waitForDone();
}
}

// Only the app's thread looks at it; the first job of each subject is the running one.
std::map<QString, std::deque<Background::Job>>& Background::jobs()
{
    static auto* jobs = new std::map<QString, std::deque<Job>>;
    return *jobs;
}

void Background::start(Job job)
{
    static quint64 lastId = 0;
    job.id = ++lastId;
    if (job.subject.isEmpty())
        job.subject = QString::number(job.id);
    auto& queue = jobs()[job.subject];
    queue.push_back(std::move(job));
    if (queue.size() == 1)
        launch(queue.front());
}

void Background::launch(const Job& job)
{
    QThreadPool& threads = job.isAside ? state().aside : state().pool;
    threads.start([subject = job.subject, id = job.id, work = job.work] {
        Application::guarded(work);
        QMetaObject::invokeMethod(
            &state().events, [subject, id] { onDone(subject, id); }, Qt::QueuedConnection);
    });
}

void Background::onDone(const QString& subject, quint64 id)
{
    const auto isRunning = [&subject, id] {
        const auto found = jobs().find(subject);
        return found != jobs().end() && found->second.front().id == id;
    };
    if (!isRunning())
        return; // finish() was faster
    const auto answer = std::exchange(jobs()[subject].front().answer, {});
    Application::guarded(answer);
    if (!isRunning())
        return;
    auto& queue = jobs()[subject];
    queue.pop_front();
    if (queue.empty())
        jobs().erase(subject);
    else
        launch(queue.front());
}

void Background::finish()
{
    state().waitForThreads();
    const auto left = std::exchange(jobs(), {});
    for (const auto& [subject, queue] : left)
        for (auto job = std::next(queue.begin()); job != queue.end(); ++job)
            Application::guarded(job->work);
}

bool Background::isBusy() { return !jobs().empty(); }
