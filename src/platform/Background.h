#pragma once

#include "platform/Callback.h"

#include <QString>

#include <deque>
#include <functional>
#include <map>

// Work that would hold up a frame runs beside the app's thread; its answer comes between frames. What has the
// same subject, a path for instance, is done one after another, each after the answer to the one before; what has none
// waits for nobody. Work that throws is reported, and answered with an empty result.
//
// The work must not touch what the app's thread uses: no Object, no manager, only copies of values.
class Background {
public:
    template <class Work, class Result = std::invoke_result_t<Work>>
    static void run(const QString& subject, Work work, Answer<std::type_identity_t<Result>> answer = {})
    {
        start(job(subject, std::move(work), std::move(answer)));
    }

    // What strangers can make slow has threads of its own, so that nothing else waits for it.
    template <class Work, class Result = std::invoke_result_t<Work>>
    static void runAside(Work work, Answer<std::type_identity_t<Result>> answer = {})
    {
        Job aside = job({}, std::move(work), std::move(answer));
        aside.isAside = true;
        start(std::move(aside));
    }

    // Does at once all that was asked for, without answers: for the end of the app. What has not begun aside is
    // dropped.
    static void finish();
    static bool isBusy(); // some answer is still to come

private:
    struct Job {
        QString subject {};
        std::function<void()> work {};
        std::function<void()> answer {};
        quint64 id = 0;
        bool isAside = false;
    };
    template <class Work, class Result> static Job job(const QString& subject, Work work, Answer<Result> answer)
    {
        const auto result = std::make_shared<Result>();
        return {subject, [result, work = std::move(work)] { *result = work(); },
            [result, answer = std::move(answer)] { answer(std::move(*result)); }};
    }
    static void start(Job job);
    static void launch(const Job& job);
    static void onDone(const QString& subject, quint64 id);
    static std::map<QString, std::deque<Job>>& jobs();
};
