#pragma once

#include "platform/Object.h"

#include <QString>

// A picture of a list that somebody else keeps.
class IImageData : public Object {
public:
    virtual QString getURL() const = 0;
    virtual QString getDescription() const = 0;
};
