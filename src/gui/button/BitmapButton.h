#pragma once

#include "gui/button/Pressable.h"
#include "platform/Pixels.h"
#include "sys/signals/Signal.h"

class Picture;
struct Motion;
struct StatusEvent;

// The button of the whole app: shows one ready-drawn bitmap, its face, and moves, tints and greys it, but never draws
// it. A release inside the touch zone is a tap.
//
//     m_next = make<BitmapButton>();
//     m_next->setStandartButtonParams();
//     m_next->tapCallback = bind<&LoginScreen::onNext>(this);
//     m_next->setBitmapData(UI::renderButton({...}), true);
//     addChild(m_next);
//     m_next->activate(); // with the screen
class BitmapButton : public Pressable {
public:
    // A button with a title tells the statistics of its taps.
    explicit BitmapButton(const QString& title = {});

    // The face sets the touch zone unless told otherwise. Keeps the present scale and tint.
    void setBitmapData(const std::shared_ptr<Pixels>& bitmap, bool disposePrevious = false, bool autoHitzone = true);
    const std::shared_ptr<Pixels>& currentBitmapData() const { return m_face; }
    bool disposeBitmapOnDestroy = true; // off: the face belongs to somebody else

    Callback<QString> tapCallback {}; // gets callbackParam; may take nothing
    QString callbackParam = QStringLiteral("");
    static inline constinit Signal<QString> S_CLICK {"BitmapButton.S_CLICK"};

    // For buttons in what scrolls: a drag may begin on them, and ends the press.
    void scrollAlong();
    // A press ends when the finger moves on by half a finger.
    bool cancelOnVerticalMovement = false;
    bool cancelOnHorizontalMovement = false;
    int VERTICAL_MOVE_SENSITIVITY;
    int HORIZONTAL_MOVE_SENSITIVITY;

    // --- The pressed look. Without any of these the face grows and turns red. ---
    enum class Press { Shrinks, Darkens, Lightens, Grows }; // one that shrinks also darkens, one that grows lightens
    void setStandartButtonParams(Press press = Press::Shrinks);
    void setDownScale(double scale) { m_look.downScale = scale; } // 1 = keeps its size
    void setDownTime(double seconds) { m_look.hoverTime = seconds; }
    void setDownAlpha(double amount) { m_look.downAlpha = amount; }
    void setDownColor(Rgb colour) { m_look.downColour = colour; }
    // Shown instead of scale and tint, and owned by the button.
    void setUpState(const std::shared_ptr<Pixels>& pressedPicture);

    // --- Shown and hidden: by a tween of the face, times in seconds. A new button counts as shown. ---
    void show(
        double time = 0, double delay = 0, bool overrideAnimation = true, double startScale = 0, double startAlpha = 1);
    void hide(double time = 0, double delay = 0);
    bool getIsShown() const { return m_isShown; } // false from the start of hide()
    void setVisible(bool visible) override;

    // Draws attention by a pulse.
    bool isBlinking() const { return m_isBlinking; }
    void setIsBlinking(bool blinking);
    void setAlphaBlink(double amount) { m_look.blinkAlpha = amount; }
    void setScaleBlink(double scale) { m_look.blinkScale = scale; }

    // Grey, as if out of use.
    bool desatureted() const { return m_isDesaturated; }
    void setDesatureted(bool grey);

    // Of the face, 0 without one; neither margins nor effects count.
    double width() const override;
    double height() const override;
    // Whoever places it or scrolls by it counts on its room while it still grows.
    QRectF contentBox() const override;
    virtual double viewHeight() const { return height(); }
    virtual void setViewHeight(double) {}

    void activate() override;
    void deactivate() override;
    void dispose() override;
    // From the next activate() on, taps on native views that cover the app count as well.
    void listenNativeClickEvents(bool listen) { m_takesNativeTaps = listen; }

protected:
    void construct() override;
    virtual void createView();

    void pressed() override;
    void held(QPointF way) override;
    bool followsFinger() const override { return cancelOnVerticalMovement || cancelOnHorizontalMovement; }
    void released(bool inside) override;
    void cancelled() override;

    // How the face looks at rest: as drawn, unless a subclass tints it. Applied at once.
    void setRestTint(Rgb colour, double amount);

private:
    struct Look {
        double downScale = 1.3;
        double hoverTime = 0.3;
        Rgb downColour = 0xFF0000;
        double downAlpha = 0.5;
        Rgb restColour = 0xFF0000;
        double restAlpha = 0;
        double blinkScale = 1.3;
        double blinkTime = 0.5; // each way
        Rgb blinkColour = 0xFF0000;
        double blinkAlpha = 0.7;
    };

    // With the tint of rest.
    Motion scaled(double scale) const;
    void rest(double time);
    void startBlink();
    void onShown();
    void onHidden();
    void onNativeStatus(StatusEvent& event);

    QString m_title;
    Look m_look {};
    std::shared_ptr<Pixels> m_face {};
    std::shared_ptr<Picture> m_holder {};
    std::shared_ptr<Picture> m_pressedHolder {};
    bool m_isBlinking = false;
    bool m_isDesaturated = false;
    bool m_isShown = true;
    bool m_takesNativeTaps = false;
};
