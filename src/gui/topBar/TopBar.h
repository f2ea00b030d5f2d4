#pragma once

#include "gui/components/SearchBar.h"
#include "sys/assets/IconId.h"

#include <optional>
#include <vector>

class ActionButton;
class IScreenAction;
class Picture;

// The red bar of the home screen: a title or an icon, the actions of the tab on show, and its search. While
// the user searches, the actions step aside.
class TopBar : public MobileClip {
public:
    using Actions = std::vector<std::shared_ptr<IScreenAction>>;

    void setSize(int width, int height);
    int height() const { return m_height; }

    void setTitle(const QString& title);
    void setTitleIcon(IconId icon); // in place of the text
    // Their cells are one finger wide, times the factor. The actions stay their owner's.
    void setActions(const Actions& actions, double cellWidth = 1);
    void setSearchBarVisibility(bool shown); // and ends a search

    void activate();
    void deactivate();
    void dispose() override;

protected:
    void construct() override;

private:
    void placeActions();
    void renderTitle();
    void updateActions();

    int m_width = 0;
    int m_height = 0;
    bool m_isActivated = false;
    QString m_title {};
    std::optional<IconId> m_icon {};
    std::shared_ptr<Picture> m_titlePicture {};
    std::shared_ptr<SearchBar> m_searchBar {};
    std::shared_ptr<Sprite> m_actionsBar {};
    std::vector<std::shared_ptr<ActionButton>> m_buttons {};
    double m_actionsWidth = 0;
};
