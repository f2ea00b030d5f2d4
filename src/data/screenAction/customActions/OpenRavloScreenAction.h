#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the question service: as a tab of the home screen, which gives its tab opener, else as a screen of its own.
class OpenRavloScreenAction : public ScreenAction {
public:
    explicit OpenRavloScreenAction(const Callback<QString>& openTab = {})
        : m_openTab(openTab)
    {
        setIconClass(IconId::IconRavlo);
    }
    double getIconScale() const override { return 1.2; }
    void execute() override;

private:
    Callback<QString> m_openTab;
};
