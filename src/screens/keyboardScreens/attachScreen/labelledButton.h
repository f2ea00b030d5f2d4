/*
 * Makes a button for a newly created action that carries the label as its data.
 */
#pragma once

#include "data/Value.h"
#include "gui/button/AttachScreenButtonLabel.h"

template <class Action> std::shared_ptr<AttachScreenButton> labelledButton(const QString& label)
{
    const auto action = make<Action>();
    action->setData(make<TextValue>(label));
    return make<AttachScreenButtonLabel>(action);
}
