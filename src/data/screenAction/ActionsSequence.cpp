/*
 * Takes actions off the front of a queue and listens to the two signals of the current one. On
 * success that action is detached and disposed, and its payload goes to the next; once the queue
 * is empty, the last payload goes to the success report. A failure disposes of all that is still
 * queued and is reported at once. With no actions added, execute() reports success immediately
 * with null.
 */
#include "data/screenAction/ActionsSequence.h"

ActionsSequence::ActionsSequence(Report onSuccess, Report onFail)
    : m_onSuccess(std::move(onSuccess))
    , m_onFail(std::move(onFail))
{
}

void ActionsSequence::addAction(const std::shared_ptr<IAction>& action) { m_actions.push_back(action); }

void ActionsSequence::execute() { next(nullptr); }

void ActionsSequence::next(const std::shared_ptr<Object>& payload)
{
    if (m_actions.empty()) {
        m_onSuccess(payload);
        return;
    }
    m_current = m_actions.front();
    m_actions.pop_front();
    m_current->getSuccessSignal()->add(bind<&ActionsSequence::onActionSuccess>(this));
    m_current->getFailSignal()->add(bind<&ActionsSequence::onActionFail>(this));
    // Without a payload the action keeps the data it was given when it was set up.
    if (isSet(payload))
        m_current->setData(payload);
    // It may report, and be replaced here, within the call.
    const auto action = m_current;
    action->execute();
}

void ActionsSequence::onActionSuccess(const std::shared_ptr<Object>& payload)
{
    // Comes first, because next() puts another action into m_current.
    leaveCurrent();
    next(payload);
}

void ActionsSequence::onActionFail(const std::shared_ptr<Object>& payload)
{
    leaveCurrent();
    dropRest();
    m_onFail(payload);
}

void ActionsSequence::leaveCurrent()
{
    // Emptied before the signals and the disposal, so that a repeated call finds nothing to leave.
    const auto action = std::exchange(m_current, nullptr);
    if (!action)
        return;
    if (auto* signal = action->getSuccessSignal())
        signal->remove(bind<&ActionsSequence::onActionSuccess>(this));
    if (auto* signal = action->getFailSignal())
        signal->remove(bind<&ActionsSequence::onActionFail>(this));
    action->dispose();
}

void ActionsSequence::dropRest()
{
    for (const auto& action : std::exchange(m_actions, {}))
        action->dispose();
}

void ActionsSequence::dispose()
{
    leaveCurrent();
    dropRest();
    m_onSuccess = nullptr;
    m_onFail = nullptr;
}
