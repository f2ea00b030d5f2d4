/*
 * Opens the cropper over a picture and adds the piece it hands back to the board as a new picture.
 */
#include "Gallery.h"
#include "MobileGui.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"

namespace {
std::shared_ptr<ImageBitmapData> photo()
{
    // The pixels are copied into a bitmap of its own, so changes to the photo do not reach the one
    // makeIcon() returned.
    const auto shared = makeIcon(IconId::CHAT_BACK_3, 720, 1280);
    auto own = make<ImageBitmapData>("photo", shared->width(), shared->height());
    own->copyPixels(*shared, shared->rect(), {0, 0});
    return own;
}

// OK leaves the piece on the page.
const GalleryPage page {
    "cropper", [](GalleryBoard& board) {
        ImagePreviewCrop::setStage(MobileGui::stage);
        const auto cropper = make<ImagePreviewCrop>();
        board.row("Cut out");
        board.keep(cropper);
        cropper->display(photo(),
            bound(&board,
                [&board](const std::shared_ptr<ImageBitmapData>& piece) { board.add(make<Picture>(piece, true)); }),
            nullptr);
    }};
}
