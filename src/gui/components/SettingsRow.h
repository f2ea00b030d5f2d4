#pragma once

#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

class BitmapButton;
class OptionSwitcherCustomLayout;

// A row of a settings screen: an icon and a text, and at the right end an arrow or a switch. It scrolls with what lies
// around it: a drag that begins on a row taps nothing. Several of them stand in a SettingsColumn.
//
//     m_language = make<SettingsRow>(SettingsRow::Content {.icon = IconId::LanguagesIcon, .title = Lang::setLanguage,
//         .hasArrow = true, .onTap = bind<&SettingsScreen::onLanguage>(this)});
//     m_language->setWidthAndHeight(width);
//     m_language->activate(); // with the screen
class SettingsRow : public Sprite {
public:
    struct Content {
        IconId icon = IconId::None;
        std::shared_ptr<Node> picture {}; // instead of an icon: an avatar, a thumbnail
        QString title {};
        QString subtitle {}; // small and green, below the title
        QString rightText {}; // grey, before the arrow
        bool hasArrow = false; // leads somewhere
        bool isRed = false; // warns
        std::optional<bool> isOn {}; // of a switch; without it the row has none
        Callback<> onTap {};
        Callback<bool> onSwitch {}; // gets the new state, and may set the switch back
    };
    // Pictures are wider than icons: in a column that has some, every text begins further right.
    enum class Room { ForIcons, ForPictures };

    explicit SettingsRow(const Content& content, Room room = Room::ForIcons)
        : m_content(content)
        , m_room(room)
    {
    }

    const Content& content() const { return m_content; }
    void setContent(const Content& content);
    void setIsOn(bool on); // calls nobody
    void setWidthAndHeight(int width, int = 0); // the height is its own
    double height() const override;

    void activate();
    void deactivate();
    // Out of use, whatever the screen does: while a request is on its way, or for who may not.
    void setIsEnabled(bool enabled);
    void dispose();

    // What the user presses, to let it appear or blink. Null for a row with a switch, and before it has a width.
    const std::shared_ptr<BitmapButton>& button() const { return m_button; }

private:
    void draw();
    void drawButton();
    void drawSwitch();
    void removeSwitch();
    void updateActivity();
    void onTap();
    void onSwitch(bool on);

    Content m_content;
    Room m_room;
    int m_width = 0;
    bool m_isActive = false;
    bool m_isEnabled = true;
    std::shared_ptr<BitmapButton> m_button {};
    std::shared_ptr<OptionSwitcherCustomLayout> m_switch {};
};
