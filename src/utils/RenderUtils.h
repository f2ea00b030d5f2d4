#pragma once

#include "platform/Callback.h"

class Stage;

// Functions that run once, right before the next drawing, however often they were asked for.
class RenderUtils {
public:
    static Stage* stageRef;
    static void addFunction(const Callback<>& function);
};
