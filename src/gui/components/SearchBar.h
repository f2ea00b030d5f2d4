#pragma once

#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"

class BitmapButton;
class Input;

// The search of the home top bar: an icon at rest, the whole bar while searching.
class SearchBar : public MobileClip {
public:
    enum Mode { MODE_ACTIVATE, MODE_REST };

    // Text or mode of any search bar; that bar comes along.
    static inline constinit Signal<std::shared_ptr<SearchBar>> S_CHANGED {"SearchBar SIGNAL INPUT -> S_INPUT_CHANGED"};
    // What is visible of it may have changed.
    static inline constinit Signal<> UPDATE_STATE {"SearchBar.UPDATE_STATE"};

    Mode mode() const { return m_mode; }
    void setMode(Mode mode);
    QString text() const; // as it is shown
    void reset();

    void setSize(int width, int height, int roomAbove = 0); // above lies the status bar, which it colours, too
    // Of the icon at rest with its margins; 0 while the bar is hidden.
    int getIconWidth() const;
    bool inSearchState() const;

    void activate() { m_isActive = true; }
    void deactivate() { m_isActive = false; }
    void dispose() override;

protected:
    void construct() override;

private:
    void updateVisibility();
    void tellChange();
    void onShownText();
    void onSearchTap();
    void onBackTap();
    void onClearTap();

    Mode m_mode = MODE_REST;
    bool m_isActive = false;
    std::shared_ptr<Sprite> m_background {};
    std::shared_ptr<BitmapButton> m_search {};
    std::shared_ptr<BitmapButton> m_back {};
    std::shared_ptr<BitmapButton> m_clear {};
    std::shared_ptr<Input> m_prompt {};
    std::shared_ptr<Input> m_input {};
};
