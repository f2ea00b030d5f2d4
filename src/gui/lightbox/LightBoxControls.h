#pragma once

#include "gui/lightbox/LightboxHeader.h"
#include "gui/lightbox/LightboxMenu.h"

class Preloader;

// What lies over the viewer's picture: header and confirm strip, arrows, counter, the button at the bottom right, and
// the spinners. A tap on the ground hides most of it, and so does pulling the picture away.
class LightBoxControls : public Sprite {
public:
    explicit LightBoxControls(Stage* stage)
        : m_stage(stage)
    {
    }

    const std::shared_ptr<LightboxHeader>& header() const { return m_header; }
    Callback<> onNext {};
    Callback<> onPrevious {};

    void setSize(QSize size, const ViewTurn& turn);
    void reset(); // for another opening
    void toggle();
    void follow(double dragOpacity); // 0.1 to 1 = at rest

    // Without callbacks there is no strip.
    void setConfirmation(const Callback<>& onCancel, const Callback<>& onOk);
    void setArrows(bool hasPrevious, bool hasNext);
    void setCounter(const QString& text);
    // At the bottom right, from page to page: the link of an article, or the way to a profile.
    void showButton(const QString& text, const Callback<>& onTap);
    void hideButton();
    void setListIsLoading(bool loading);
    // A spinner with a text below; a null text ends it.
    void showWaiting(const QString& text);

    void activate();
    void deactivate();

protected:
    void construct() override;

private:
    std::shared_ptr<BitmapButton> addArrow(IconId icon);
    void place();
    void setShown(double part);
    void setButton(BitmapButton& button, bool shown);
    void placeWaiting();
    void onNextTap() { onNext(); }
    void onPreviousTap() { onPrevious(); }
    void onButtonTap() { m_onButton(); }

    Stage* m_stage;
    QSize m_size {};
    ViewTurn m_turn {};
    bool m_isActive = true;
    bool m_isHidden = false; // by a tap
    double m_shown = 1; // 0 = all has moved out
    Callback<> m_onButton {};

    std::shared_ptr<LightboxMenu> m_strip {};
    std::shared_ptr<Sprite> m_headerWindow {}; // the header moves out of it
    std::shared_ptr<LightboxHeader> m_header {};
    std::shared_ptr<Picture> m_waitingText {};
    std::shared_ptr<BitmapButton> m_button {};
    std::shared_ptr<Picture> m_counter {};
    std::shared_ptr<BitmapButton> m_next {};
    std::shared_ptr<BitmapButton> m_previous {};
    std::shared_ptr<Preloader> m_listSpinner {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<Sprite> m_statusBand {}; // behind an iPhone's status bar
};
