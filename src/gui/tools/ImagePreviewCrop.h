#pragma once

#include "gui/components/Overlay.h"
#include "sys/imageManager/ImageBitmapData.h"

class Box;
class LightboxMenu;
class Stage;
class ZoomPanContainerExtended;

// Lets the user move and zoom a picture under a fixed frame and cut out what lies in it. Lies over everything on the
// stage, and can be shown again after it has closed.
class ImagePreviewCrop : public Overlay {
public:
    // The ratio is height / width. Under the picture's purpose, who is called away finds it again.
    explicit ImagePreviewCrop(double aspectRatio = 1, QString purpose = {});

    static void setStage(Stage* stage);
    static bool isShowing();
    static void close(); // as if the user had cancelled
    static bool isInterrupted(const QString& purpose); // by a call
    static std::shared_ptr<ImageBitmapData> takeInterrupted(const QString& purpose); // null = there is none

    // Takes the picture over; the cut-out piece is a new bitmap, the receiver's, at the picture's own resolution.
    void display(const std::shared_ptr<ImageBitmapData>& image, const Callback<std::shared_ptr<ImageBitmapData>>& onOk,
        const Callback<>& onCancel);
    void clearCurrent(); // frees the picture
    void dispose();

protected:
    void construct() override;
    void layOut(QSize stage) override;

private:
    static void leave();
    void placeFrame(QSize view);
    std::shared_ptr<ImageBitmapData> cutOut();
    void onOk();
    void onCancel();
    void hide();

    double m_aspectRatio;
    QString m_purpose;
    std::shared_ptr<Box> m_ground {};
    std::shared_ptr<Sprite> m_frame {};
    std::shared_ptr<Box> m_statusBand {}; // behind an iPhone's status bar
    std::shared_ptr<ZoomPanContainerExtended> m_zoomPanCont {};
    std::shared_ptr<LightboxMenu> m_lightBoxMenu {};
    Callback<std::shared_ptr<ImageBitmapData>> m_callbackOk {};
    Callback<> m_callbackCancel {};
};
