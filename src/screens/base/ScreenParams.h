#pragma once

#include <QString>
#include <memory>
#include <vector>

class IScreenAction;

// What a screen asks of its manager and of the bar above it; made anew by every initScreen().
class ScreenParams {
public:
    enum TopBar {
        TOP_BAR_HIDE,
        TOP_BAR_AUTOHIDE,
        TOP_BAR_SHOW,
        TOP_BAR_RELATIVE,
    };

    QString title = QStringLiteral("unknown");
    TopBar topBarVisibility = TOP_BAR_HIDE;
    bool hasSearchBar = false;
    std::vector<std::shared_ptr<IScreenAction>> actions {};
    void addAction(std::shared_ptr<IScreenAction> action) { actions.push_back(std::move(action)); }

    bool transparentBg = true;
    bool doDisposeAfterClose = true; // false: the manager keeps the screen for the next show
};
