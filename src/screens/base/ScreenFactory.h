#pragma once

#include "screens/base/BaseScreen.h"

// Makes screens by their class.
class ScreenFactory {
public:
    using Maker = std::shared_ptr<BaseScreen> (*)();

    // Whether it has a maker.
    static bool knows(const ScreenClass& screen);
    static std::shared_ptr<BaseScreen> create(const ScreenClass& screen);
    // Adds a maker, or replaces one.
    static void add(const ScreenClass& screen, Maker maker);

    template <class T> static std::shared_ptr<BaseScreen> makerOf() { return make<T>(); }
};
