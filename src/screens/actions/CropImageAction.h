#pragma once

#include "data/screenAction/ScreenAction.h"

class ImageBitmapData;
class ImagePreviewCrop;

// Lets the user cut a piece out of its data, an ImageBitmapData. Succeeds with the piece, which whoever takes it frees;
// fails without a word when the user changes his mind.
class CropImageAction : public ScreenAction {
public:
    // The piece is made smaller to fit; 0 = as large as any picture may be. The ratio is height / width.
    // For the purpose see ImagePreviewCrop.
    explicit CropImageAction(int maxWidth = 0, int maxHeight = 0, double aspectRatio = 1, QString purpose = {});
    void execute() override;
    void dispose() override;

private:
    void onCropped(const std::shared_ptr<ImageBitmapData>& piece);
    void onCancelled() { fail(); }

    int m_maxWidth;
    int m_maxHeight;
    double m_aspectRatio;
    QString m_purpose;
    std::shared_ptr<ImagePreviewCrop> m_cropper {};
};
