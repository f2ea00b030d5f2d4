#pragma once

#include "langs/LangText.h"
#include "sys/signals/Signal.h"
#include "type/ScreenClass.h"

class PaymentsScreenData;
class PaymentsTab;
class ScreenManager;
class Sprite;
class Swiper;
class TabsPay;

// The tabs of the payments screen and what stands under them. PayManager::currentScreen remembers the tab.
class PaymentsNavigation : public Object {
public:
    struct Entry {
        const char* id;
        LangText label;
        const ScreenClass* screen;
    };
    static const Entry* entryOf(const ScreenClass* screen); // null for what is no tab

    // `below` the title row and `above` it.
    PaymentsNavigation(std::shared_ptr<Sprite> below, std::shared_ptr<Sprite> above);

    // What the payments screen was opened with is for the send-money tab, until another tab is chosen.
    void open(const std::shared_ptr<PaymentsScreenData>& entryData);
    void select(const char* id, bool animate = true);
    // That tab with data of its own, at once. For callers on other screens.
    void show(const char* id, const std::shared_ptr<PaymentsScreenData>& data);
    void forgetEntryData() { m_entryData = nullptr; }

    std::shared_ptr<PaymentsTab> current() const; // null while there is none
    const ScreenClass* currentClass() const;
    bool isBusy() const; // one tab is sliding over another

    void setSize(int width, int height, int top); // its screens begin at the top
    void drawViewLang();
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void onSelected(const QString& id, const QString& side);
    void onShown();
    void onSwipe(const QString& direction);
    void updateSwipeZone();

    std::shared_ptr<Sprite> m_below;
    std::shared_ptr<Sprite> m_above;
    std::shared_ptr<PaymentsScreenData> m_entryData {};
    std::shared_ptr<ScreenManager> m_screens {};
    std::shared_ptr<TabsPay> m_strip {};
    std::shared_ptr<Swiper> m_swiper {};
    int m_width = 0;
    int m_height = 0;
    int m_top = 0;
    bool m_isDisposed = false;
};
