#pragma once

#include "platform/Callback.h"

class Stage;

// Callbacks for every display frame. Listens to the stage only while there is one.
class Loop {
public:
    static void init(Stage* stage);
    static void add(const Callback<>& callback);
    static void remove(const Callback<>& callback);
};
