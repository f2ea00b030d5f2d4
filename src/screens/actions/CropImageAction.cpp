/*
 * Hands the picture to a cropper and waits for one of two answers: a piece, shrunk if it breaks a
 * limit, or a cancel. The cropper is held in a member until dispose() ends it together with the
 * action.
 */
#include "screens/actions/CropImageAction.h"

#include "Config.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "langs/Lang.h"
#include "sys/imageManager/ImageManager.h"

CropImageAction::CropImageAction(int maxWidth, int maxHeight, double aspectRatio, QString purpose)
    : m_maxWidth(maxWidth > 0 ? maxWidth : Config::BITMAP_SIZE_MAX)
    , m_maxHeight(maxHeight > 0 ? maxHeight : Config::BITMAP_SIZE_MAX)
    , m_aspectRatio(aspectRatio)
    , m_purpose(std::move(purpose))
{
}

void CropImageAction::execute()
{
    const auto picture = std::dynamic_pointer_cast<ImageBitmapData>(data);
    // Missing data, data of another type and a disposed picture all end in the same gallery error.
    if (!picture || picture->isDisposed())
        return fail(Lang::galleryError);
    m_cropper = make<ImagePreviewCrop>(m_aspectRatio, m_purpose);
    m_cropper->display(make<ImageBitmapData>(QStringLiteral("CropImageAction.croppingImage"), picture),
        bind<&CropImageAction::onCropped>(this), bind<&CropImageAction::onCancelled>(this));
}

void CropImageAction::onCropped(const std::shared_ptr<ImageBitmapData>& piece)
{
    // One side over its limit is enough: with limits of 400 x 400, 300 x 200 passes as it is, 500
    // x 300 is resized.
    const bool fits = piece->width() <= m_maxWidth && piece->height() <= m_maxHeight;
    succeed(fits ? piece : ImageManager::resize(piece, {.width = m_maxWidth, .height = m_maxHeight}));
}

void CropImageAction::dispose()
{
    // The member is emptied first, so a nested dispose() finds no cropper to end again.
    if (const auto cropper = std::exchange(m_cropper, nullptr))
        cropper->dispose();
    ScreenAction::dispose();
}
