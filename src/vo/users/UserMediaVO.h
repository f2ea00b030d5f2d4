#pragma once

#include "platform/Object.h"

#include <optional>
#include <vector>

class OrbifynImageData;

// A user's pictures in the trading community; none until somebody has loaded them.
class UserMediaVO : public Object {
public:
    std::optional<std::vector<std::shared_ptr<OrbifynImageData>>> orbifynGallery {};

    void dispose() { orbifynGallery.reset(); }
};
