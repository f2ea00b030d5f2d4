#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageBitmapData.h"

class Stage;

// Lets the user move and zoom a picture under a fixed frame and cut out what lies in it.
class ImagePreviewCrop : public Sprite {
public:
    explicit ImagePreviewCrop(double aspectRatio = 1); // height / width

    static void setStage(Stage* stage);
    static bool isShowing();
    static void close(); // as if the user had cancelled

    // Takes the picture over; the cut-out piece is a new bitmap, the receiver's.
    void display(const std::shared_ptr<ImageBitmapData>& image, const Callback<std::shared_ptr<ImageBitmapData>>& onOk,
        const Callback<>& onCancel);
    void clearCurrent(); // frees the picture
    void dispose();
};
