#pragma once

#include "data/Value.h"
#include "sys/signals/Signal.h"

// A piece of work that the user starts, with its inputs: whoever carries it runs it without knowing what it does.
class IAction : public Object {
public:
    using Outcome = Signal<std::shared_ptr<Object>>;

    virtual void execute() = 0;
    virtual void dispose() = 0;
    virtual void setData(const std::shared_ptr<Object>& data) = 0;
    virtual std::shared_ptr<Object> getData() const = 0;
    virtual void setAdditionalData(const std::shared_ptr<Object>& data) = 0;
    virtual std::shared_ptr<Object> getAdditionalData() const = 0;
    // The result, or nothing. Null after dispose().
    virtual Outcome* getSuccessSignal() = 0;
    // A text is a message for the user, anything else is not shown.
    virtual Outcome* getFailSignal() = 0;
};
