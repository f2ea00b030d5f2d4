#pragma once

#include "platform/Pixels.h"
#include "platform/Sprite.h"

#include <QRegion>
#include <QSize>

#include <map>
#include <optional>

class DisplayList;
class QImage;
class TextField;

struct StageEvent {
    void stop() { stopped = true; } // later listeners do not hear it
    bool stopped = false;
};

struct KeyEvent {
    int code = 0;
    QString text {};
    void preventDefault() { prevented = true; }
    void stop() { stopped = true; }
    bool prevented = false;
    bool stopped = false;

    static constexpr int back = 16777238; // the device's back key
    static constexpr int backspace = 8;
    static constexpr int enter = 13;
    static constexpr int escape = 27;
};

// The root of the display tree, one pixel a screen pixel, and the beat of the app.
class Stage : public Sprite {
public:
    explicit Stage(QSize size);
    ~Stage() override;

    // The one stage of the app; null before it is made.
    static Stage* current();

    double width() const override { return m_size.width(); }
    double height() const override { return m_size.height(); }
    void resize(QSize size);
    QSize size() const { return m_size; }
    Stage* stage() const override { return const_cast<Stage*>(this); }

    Quality quality() const { return m_quality; }
    void setQuality(Quality quality);
    double frameRate() const { return m_frameRate; }
    void setFrameRate(double framesPerSecond) { m_frameRate = framesPerSecond; }

    // "default", "upsideDown", "rotatedLeft" or "rotatedRight".
    const QString& orientation() const { return m_orientation; }
    void setOrientation(const QString& orientation);

    Listeners<StageEvent&>& onFrame() { return m_frame; }
    Listeners<StageEvent&>& onRender() { return m_render; }
    Listeners<>& onResize() { return m_resized; }
    Listeners<>& onOrientationChange() { return m_turned; }
    Listeners<KeyEvent&>& onKeyDown() { return m_keys; }
    // Asks for one render event right before the next drawing.
    void invalidate() { m_invalidated = true; }

    std::shared_ptr<TextField> focus() const { return m_focus.lock(); }
    void setFocus(const std::shared_ptr<TextField>& field);
    // The height of the phone's keyboard over the stage; 0 while closed or unknown.
    int keyboardHeight() const { return m_keyboardHeight; }
    void setKeyboardHeight(int pixels) { m_keyboardHeight = pixels; }

    QPointF pointer() const { return m_pointer; } // at any moment, also between events
    bool pointerIsDown() const { return m_pointerFinger.has_value(); }
    std::optional<int> pointerFinger() const { return m_pointerFinger; }
    // All that are down, by their numbers.
    const std::map<int, QPointF>& fingers() const { return m_fingers; }

    // --- input, from the window, a script or a test. Fingers come by way of Finger. ---
    void press(QPointF point, int finger = 1);
    void move(QPointF point);
    void release(QPointF point, bool isTaken = false);
    void wheel(QPointF point, double lines);
    void touch(PointerKind kind, int finger, QPointF point, bool isTaken = false);
    // True when somebody prevented the key's default action.
    bool key(int code, const QString& text = {});
    // A key of a real keyboard: listeners first, then the focused field.
    void type(int qtKey, int modifiers, const QString& text);

    // --- one beat: tweens, frame event, render event, painting, freeing of what ended ---
    void tick();
    // Its two halves, for who measures them.
    void runFrame();
    void paintFrame();
    // What was painted in the last tick; empty when nothing changed.
    const QRegion& painted() const { return m_painted; }
    const QImage& image() const;
    void needPaint() { m_needsPaint = true; }
    void repaintAll();

    QRectF contentBox() const override;
    std::shared_ptr<Node> hit(QPointF own) override;

private:
    void setSize(QSize size);
    void focusAt(QPointF point);
    void send(PointerEvent event);
    void paintChanges();

    QSize m_size {};
    Quality m_quality = Quality::High;
    double m_frameRate = 60;
    QString m_orientation = QStringLiteral("default");
    Listeners<StageEvent&> m_frame {};
    Listeners<StageEvent&> m_render {};
    Listeners<> m_resized {};
    Listeners<> m_turned {};
    Listeners<KeyEvent&> m_keys {};
    bool m_invalidated = false;
    bool m_needsPaint = true;
    std::weak_ptr<TextField> m_focus {};
    int m_keyboardHeight = 0;
    QPointF m_pointer {};
    std::optional<int> m_pointerFinger {};
    std::map<int, QPointF> m_fingers {};
    QRegion m_painted {};
    std::unique_ptr<QImage> m_image {};
    std::unique_ptr<DisplayList> m_shown {}; // null when nothing of the image is worth keeping
};
