#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageBitmapData.h"

class LightboxMenu;
class Stage;
class ZoomPanContainerExtended;

// Lets the user move and zoom a picture under a fixed frame and cut out what lies in it. Lies over everything on the
// stage, and can be shown again after it has closed.
class ImagePreviewCrop : public Sprite {
public:
    explicit ImagePreviewCrop(double aspectRatio = 1); // height / width

    static void setStage(Stage* stage);
    static bool isShowing();
    static void close(); // as if the user had cancelled

    // Takes the picture over; the cut-out piece is a new bitmap, the receiver's, at the picture's own resolution.
    void display(const std::shared_ptr<ImageBitmapData>& image, const Callback<std::shared_ptr<ImageBitmapData>>& onOk,
        const Callback<>& onCancel);
    void clearCurrent(); // frees the picture
    void dispose();

protected:
    void construct() override;

private:
    void addFrame(int viewWidth, int viewHeight);
    std::shared_ptr<ImageBitmapData> cutOut();
    void onOk();
    void onCancel();
    void hide();

    double m_aspectRatio;
    std::shared_ptr<ZoomPanContainerExtended> m_zoomPanCont {};
    std::shared_ptr<LightboxMenu> m_lightBoxMenu {};
    Callback<std::shared_ptr<ImageBitmapData>> m_callbackOk {};
    Callback<> m_callbackCancel {};
};
