#pragma once

#include <memory>

// Switches buttons, fields, bars and lists on or off. Parts that are not there are left out.
template <class... Parts> void setActive(bool isOn, const std::shared_ptr<Parts>&... parts)
{
    const auto set = [isOn](const auto& part) {
        if (part)
            isOn ? part->activate() : part->deactivate();
    };
    (set(parts), ...);
}
