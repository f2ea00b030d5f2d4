#pragma once

#include "gui/components/Overlay.h"
#include "gui/lightbox/LightBoxControls.h"
#include "gui/lightbox/ZoomPanContainer.h"
#include "sys/imageManager/ImageUse.h"

class Box;

// The viewer's whole screen: the picture that the fingers move, on black, below the controls.
class LightBoxView : public Overlay, public IBitmapProvider {
public:
    explicit LightBoxView(Stage* stage)
        : m_stage(stage)
    {
    }

    enum Side { Left = -1, InPlace = 0, Right = 1 };

    const std::shared_ptr<ZoomPanContainer>& zoom() const { return m_zoom; }
    const std::shared_ptr<LightBoxControls>& controls() const { return m_controls; }

    // Turns with the phone from now on, or stands upright.
    void open(bool followRotation);
    void close();

    // Comes in from that side. The use is given back when it leaves; a caller's own bitmap comes without one.
    void showPicture(const std::shared_ptr<ImageBitmapData>& bitmap, ImageUse use, Side from);
    void showMissing(Side from);
    void showPreview(const ImageBitmapData& small, Side from); // a copy of it
    void slideOut(Side to);
    void takeOff();
    // The picture itself: neither preview nor placeholder.
    std::shared_ptr<ImageBitmapData> getBitmapData() const override;

    void activate();
    void deactivate();

protected:
    void construct() override;
    void layOut(QSize) override { place(false); }

private:
    enum class Kind { Picture, Preview, Missing };

    void onOrientationChange() { place(true); }
    void place(bool turning);
    void onDragOpacity(double opacity);
    void onTap() { m_controls->toggle(); }
    void show(const std::shared_ptr<ImageBitmapData>& bitmap, ImageUse use, Kind kind, Side from);
    void fadePreview();
    void removeFading();
    void onSlidOut();
    QRectF visiblePart() const;

    Stage* m_stage;
    bool m_followsRotation = false;
    bool m_isActive = true;
    std::shared_ptr<Box> m_background {};
    std::shared_ptr<ZoomPanContainer> m_zoom {};
    std::shared_ptr<Picture> m_fading {}; // the preview, over the picture that replaces it
    std::shared_ptr<Sprite> m_leaving {}; // pictures on their way out
    std::shared_ptr<LightBoxControls> m_controls {};
    ImageUse m_use {};
    Kind m_kind = Kind::Picture;
};
