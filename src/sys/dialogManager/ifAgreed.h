#pragma once

#include <utility>

// What a dialog calls back when its first button alone goes on, and all else leaves things as they are.
template <class Function> auto ifAgreed(Function then)
{
    return [then = std::move(then)](int button) {
        if (button == 1)
            then();
    };
}
