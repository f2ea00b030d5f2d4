#pragma once

#include "gui/lightbox/IBitmapProvider.h"
#include "platform/Picture.h"
#include "platform/Sprite.h"
#include "type/ScaleMode.h"

struct KeyEvent;

// One picture in a view port, moved and zoomed by the fingers, thrown sideways to turn the page and up or down to
// close. While active it hears every touch on the stage, also those on what lies above it.
//
// For each picture: show(), one of the two setBitmapData...(), activate(). A picture stays the driver's; where this
// class frees one, it gives back one use of it. The fingers: ZoomPanTouches.cpp.
class ZoomPanContainer : public Sprite, public IBitmapProvider {
public:
    // The limits are those of the two-finger zoom; 0 = none. Each picture brings an upper limit of its own.
    explicit ZoomPanContainer(Stage* stage, double maxScale = 0, double minScale = 0);

    Callback<> tapCallback {}; // a tap on a background (Box)
    Callback<> longPressCallback {};
    Callback<> closeCallback {}; // has flown out; who wants to keep the picture takes it back now
    Callback<double> dragOpacityCallback {}; // 0.1 to 1, while the picture is pulled up or down
    Callback<> showNextFunction {};
    Callback<> showPrevFunction {};
    Callback<> touchEndCallback {}; // the last finger has gone

    // --- The view port, in the parent's coordinates ---
    int topOffset = 0;
    int leftOffset = 0;
    void setScaleMode(ScaleMode mode) { m_scaleMode = mode; }
    void setViewportSize(double width, double height);
    double viewWidth() const { return m_view.width(); }
    double viewHeight() const { return m_view.height(); }

    // --- The picture; null shows none ---
    void setBitmapData(
        const std::shared_ptr<ImageBitmapData>& bitmap, bool disposePrevBitmapData = false, bool fitInBox = true);
    // Slides in from the left (-1) or from the right (1); the old one is freed.
    void setBitmapDataWithTransition(const std::shared_ptr<ImageBitmapData>& bitmap, int showDirection = -1);
    std::shared_ptr<ImageBitmapData> getBitmapData() const override;
    void clear(); // frees the picture
    void forceCheckBounds();
    // Scales and moves, so that the object lies in the middle of the rectangle, inside it or covering it.
    Matrix& fitIntoRect(
        Matrix& matrix, double width, double height, double fitWidth, double fitHeight, bool fillRect = false) const;
    void fitToViewPort();
    // After the parent has been turned into a new orientation. The size is that of the new view port.
    void animateImageRotation(int width, int height, double currentRotation, double newRotation);

    // --- Life ---
    void show(bool listenForScreenRotation = false);
    void hide(bool hideDown = false); // flies out, then frees the picture
    bool isFlyingOut() const { return m_isHidden && getBitmapData(); }
    void activate();
    void deactivate();
    void resetTouchPoints(); // forgets the fingers that are still down
    void enable() { m_enabled = true; }
    void disable();
    void destroy();

    void setOrientation(const QString& orientation) { m_orientation = orientation; }
    bool usePagination() const { return m_usePagination; }
    void setUsePagination(bool use) { m_usePagination = use; }
    void nextPage();
    void previousPage();
    double distanceOpacity() const { return m_distanceOpacity; }
    void setDistanceOpacity(double opacity);

    // Hears true with every touch, and false after a second without one.
    void startTrackActivity(const Callback<bool>& observer);
    void stopTrackActivity();

protected:
    void construct() override;
    static constexpr double TWEEN_TIME = 0.4; // seconds
    // 0 = at once.
    void checkBounds(double time = TWEEN_TIME) { checkBounds(time, Change::ByFinger); }
    virtual bool allowThrowHide() const { return true; }

private:
    struct Finger {
        int id = 0;
        QPointF start {}; // when the fingers last changed
        QPointF now {};
    };
    enum class Drag { Free, Undecided, Across, UpDown };
    struct Permissions {
        bool closeUp = false;
        bool closeDown = false;
        bool next = false;
        bool previous = false;
    };
    struct Turn {
        Matrix upright {};
        QPointF pivot {}; // in the parent's coordinates
    };
    struct TurnRequest {
        int width = 0;
        int height = 0;
        double from = 0;
        double to = 0;
    };

    static constexpr double slack = 0.001; // an animation ends a hair beside its goal

    // What the view port's new size has moved off its edge goes to the middle, and who filled the old one fills it.
    enum class Change { ByFinger, OfViewport, Turned };
    void checkBounds(double time, Change change);
    void replace(const std::shared_ptr<ImageBitmapData>& bitmap, bool disposeOld);
    QSizeF imageSize() const;
    double fitScale() const;
    QPointF placeInside(double scale) const;
    void place(const Matrix& matrix);
    void stopAnimations();
    void becomeOpaque(double time);
    void boundsCheckComplete();
    void toggleZoom();
    void clampNow();
    void onZoomed();
    void onHidden();
    void onTurnStep(double degrees);
    void onTurned();
    void skipTurns();
    void listen(bool on);

    void onTouchBegin(PointerEvent& event);
    void onTouchMove(PointerEvent& event);
    void onTouchEnd(PointerEvent& event);
    void onWheel(PointerEvent& event);
    void onKey(KeyEvent& event);
    void onLongPress();
    void onQuiet();
    void noteActivity();
    QPointF position(const PointerEvent& event) const;
    Finger* finger(int id);
    void startFromHere();
    Permissions permissions() const;
    std::optional<Matrix> deltaMatrixArray() const;
    void detectDirection();
    bool countTap(const PointerEvent& event);
    void judgeRelease();

    std::weak_ptr<Stage> m_stage; // which may end first
    std::shared_ptr<Picture> m_picture {};
    QSizeF m_view {300, 500};
    ScaleMode m_scaleMode = ScaleMode::FIT;
    double m_maxScale;
    double m_minScale;
    double m_fitScale = 1; // of the last bounds check
    bool m_isFitted = true; // at that scale, or on its way there
    bool m_isZoomed = false; // by a double tap
    bool m_isZooming = false;
    bool m_isHidden = true;
    bool m_enabled = true;
    bool m_active = false;
    bool m_usePagination = false;
    double m_distanceOpacity = 1;
    QString m_orientation {};
    bool m_followsOrientation = false;
    std::optional<Turn> m_turn {};
    std::optional<TurnRequest> m_nextTurn {};

    std::vector<Finger> m_fingers {}; // the first one first; at most two
    Matrix m_startMatrix {}; // when the fingers last changed
    QPointF m_startPosition {}; // when the first finger went down
    double m_startSpread = 0; // of two fingers, at scale 1
    Drag m_drag = Drag::Free;
    QPointF m_dragStart {}; // where the direction was found
    Permissions m_allowed {};
    qint64 m_downAt = 0;
    std::optional<qint64> m_tapAt {};
    Callback<bool> m_onActivity {};
};
