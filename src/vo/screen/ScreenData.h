#pragma once

#include "platform/Object.h"
#include "type/ScreenClass.h"

// What a screen is shown with. Screens with inputs of their own derive their record from it.
class ScreenData : public Object {
public:
    const ScreenClass* backScreen = nullptr; // where the back key leads; null = home
    std::shared_ptr<ScreenData> backScreenData {};
    std::shared_ptr<Object> additionalData {};

    // Showing the current screen with an equal identity again leaves it as it is; an empty one is never equal.
    virtual QString identity() const { return {}; }
    // For the log: names nothing secret.
    virtual QString describe() const;
};
