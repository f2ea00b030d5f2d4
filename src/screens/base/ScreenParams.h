#pragma once

#include <QString>

// What a screen asks of its manager; made anew by every initScreen().
class ScreenParams {
public:
    QString title = QStringLiteral("unknown");
    bool transparentBg = true;
    bool doDisposeAfterClose = true; // false: the manager keeps the screen for the next show
};
