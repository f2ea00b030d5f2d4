#pragma once

#include "platform/Sprite.h"

#include <QSize>

// Lies over the screens, as large as the stage.
class Overlay : public Sprite {
public:
    void stageChanged(bool attached) override;

protected:
    virtual void layOut(QSize stage) = 0; // when it comes onto the stage, and at each change of its size

private:
    void onResize();
};
