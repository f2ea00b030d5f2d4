#pragma once

#include "data/screenAction/IAction.h"

#include <deque>

// Runs actions one after the other; each one's result becomes the next one's data. Its owner keeps it while it runs.
class ActionsSequence : public Object {
public:
    using Report = Callback<std::shared_ptr<Object>>;

    ActionsSequence(Report onSuccess, Report onFail);

    void addAction(const std::shared_ptr<IAction>& action);
    void execute();
    void dispose();

private:
    void next(const std::shared_ptr<Object>& payload);
    void onActionSuccess(const std::shared_ptr<Object>& payload);
    void onActionFail(const std::shared_ptr<Object>& payload);
    void leaveCurrent();
    void dropRest();

    std::deque<std::shared_ptr<IAction>> m_actions {};
    std::shared_ptr<IAction> m_current {};
    Report m_onSuccess;
    Report m_onFail;
};
