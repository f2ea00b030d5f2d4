/*
 * Holds the inputs, the two outcome signals and the disposed flag that actions share, so that a
 * subclass has to add little more than execute(). A subclass ends its work through succeed() or
 * fail(), which reach whoever listens to the signals. After dispose() the inputs and signals are
 * gone, and both calls do nothing.
 */
#pragma once

#include "data/screenAction/IScreenAction.h"

// Everything of an action but its work. `Base` is IAction or IScreenAction.
template <class Base> class ActionParts : public Base {
public:
    using Outcome = IAction::Outcome;

    void dispose() override
    {
        // Set first, so that it already holds while the signals are taken down.
        disposed = true;
        data = nullptr;
        additionalData = nullptr;
        end(m_success);
        end(m_fail);
    }
    void setData(const std::shared_ptr<Object>& value) override { data = value; }
    std::shared_ptr<Object> getData() const override { return data; }
    void setAdditionalData(const std::shared_ptr<Object>& value) override { additionalData = value; }
    std::shared_ptr<Object> getAdditionalData() const override { return additionalData; }
    Outcome* getSuccessSignal() override { return m_success.get(); }
    Outcome* getFailSignal() override { return m_fail.get(); }

protected:
    void succeed(const std::shared_ptr<Object>& result = nullptr) { report(m_success, result); }
    void fail(const std::shared_ptr<Object>& reason = nullptr) { report(m_fail, reason); }
    // Wrapped as a TextValue, the text counts as a message for the user; fail() without an
    // argument sends null, and so nothing is shown.
    void fail(const QString& message) { fail(make<TextValue>(message)); }

    bool disposed = false; // late replies look at it
    std::shared_ptr<Object> data {};
    std::shared_ptr<Object> additionalData {};

private:
    static void end(std::unique_ptr<Outcome>& signal)
    {
        // A second dispose() finds null here and has nothing to end.
        if (signal)
            signal->dispose();
        signal = nullptr;
    }
    // A copy: whoever hears of it disposes the action, whose own `data` it may be.
    static void report(const std::unique_ptr<Outcome>& signal, std::shared_ptr<Object> value)
    {
        if (signal)
            signal->invoke(value);
    }

    std::unique_ptr<Outcome> m_success = std::make_unique<Outcome>("BaseAction.S_ACTION_SUCCESS");
    std::unique_ptr<Outcome> m_fail = std::make_unique<Outcome>("BaseAction.S_ACTION_FAIL");
};

using BaseAction = ActionParts<IAction>;

// Adds the icon, which stays empty until setIconClass() is called, and a scale of 1 that
// subclasses may override.
class ScreenAction : public ActionParts<IScreenAction> {
public:
    std::optional<IconId> getIconClass() const override { return m_icon; }
    void setIconClass(std::optional<IconId> icon) override { m_icon = icon; }
    double getIconScale() const override { return 1; }

private:
    std::optional<IconId> m_icon {};
};
