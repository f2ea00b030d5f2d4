#pragma once

#include "data/screenAction/IAction.h"
#include "sys/assets/IconId.h"

#include <optional>

// An action with the icon that its carrier draws.
class IScreenAction : public IAction {
public:
    virtual std::optional<IconId> getIconClass() const = 0;
    virtual void setIconClass(std::optional<IconId> icon) = 0;
    virtual double getIconScale() const = 0;
    virtual bool isPossible() const { return true; } // now; else its button is grey
};
