#pragma once

#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

#include <optional>
#include <vector>

class IconButton;
class Picture;
class Preloader;

struct TopBarAction {
    QString id {}; // one of its kind within the bar
    IconId img = IconId::None;
    std::optional<Rgb> imgColor {};
    Callback<> callback {};
};

// The red title bar of the ordinary screens. Content begins below trueHeight().
//
//     m_topBar = make<TopBarScreen>();
//     view()->addChild(m_topBar);
//     m_topBar->setData(Lang::textSettings); // in initScreen()
//     m_topBar->drawView(_width);
//     m_topBar->activate(); // with the screen
class TopBarScreen : public Sprite {
public:
    void setData(const QString& title, bool onBack = true, const std::vector<TopBarAction>& actions = {});
    void updateTitle(const QString& title);
    // Other buttons in place of the present ones.
    void setActions(const std::vector<TopBarAction>& actions);
    // Another look and id for the button, or none: takes it away. The title keeps its room.
    void updateAction(const QString& id, const std::optional<TopBarAction>& action);

    // While data is loading: a spinner in the button's place, for a second at most unless told otherwise.
    void showAnimationOverButton(const QString& id, double longest = 1);
    void hideAnimation();

    virtual void drawView(int width);
    virtual void activate(double delay = 0.15);
    virtual void deactivate();
    virtual void dispose();
    static int trueHeight();

protected:
    virtual void setTitleY(double y);
    const std::shared_ptr<Picture>& title() const { return m_title; }
    int titleWidth() const { return m_titleWidth; }
    bool isActivated() const { return m_isActivated; }

private:
    struct Button {
        TopBarAction action {};
        std::shared_ptr<IconButton> view {};
    };

    void createView();
    std::shared_ptr<IconButton> makeButton(IconId icon, std::optional<Rgb> colour) const;
    void createActions();
    void disposeActions();
    void arrange();
    void arrangeActions();
    void placeSpinner();
    void renderTitle();
    Button* find(const QString& id);
    void showActions(double delay);
    void onActionTap(const QString& id);
    void onBackTap();

    QString m_titleText {};
    bool m_hasBack = true;
    bool m_isActivated = false;
    bool m_isDisposed = false;
    int m_width = 0;
    int m_titleWidth = 0;
    std::vector<TopBarAction> m_actions {};
    std::vector<Button> m_buttons {};
    std::shared_ptr<Sprite> m_background {}; // null until the view is built
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<IconButton> m_backButton {};
    std::shared_ptr<Sprite> m_actionsBar {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<IconButton> m_underSpinner {};
};
