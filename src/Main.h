#pragma once

#include "platform/Application.h"
#include "platform/Sprite.h"

class Stage;

// The root of the display: sets the stage up, turns uncaught errors into reports, and makes the shell.
class Main : public Sprite {
public:
    explicit Main(Stage* stage);

    static void onGlobalError(UncaughtError& error);

protected:
    void construct() override;

private:
    Stage* m_stage;
};
