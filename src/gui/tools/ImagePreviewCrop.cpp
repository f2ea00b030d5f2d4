#include "gui/tools/ImagePreviewCrop.h"

#include "Config.h"
#include "gui/lightbox/LightboxMenu.h"
#include "gui/lightbox/ZoomPanContainerExtended.h"
#include "platform/Stage.h"
#include "shapes/Box.h"
#include "sys/overlays/Overlays.h"
#include "sys/theme/AppTheme.h"

namespace {
int lineThickness() { return Config::fingers(0.05); }
int sideGap() { return Config::MARGIN() * 6; }

std::weak_ptr<Stage>& stageRef()
{
    static auto* stage = new std::weak_ptr<Stage>;
    return *stage;
}

std::vector<std::shared_ptr<ImagePreviewCrop>> instances()
{
    std::vector<std::shared_ptr<ImagePreviewCrop>> shown;
    if (const auto stage = stageRef().lock())
        for (const auto& child : stage->children())
            if (const auto crop = std::dynamic_pointer_cast<ImagePreviewCrop>(child))
                shown.push_back(crop);
    return shown;
}
}

ImagePreviewCrop::ImagePreviewCrop(double aspectRatio)
    : m_aspectRatio(aspectRatio > 0 ? aspectRatio : 1)
{
}

void ImagePreviewCrop::setStage(Stage* stage)
{
    stageRef() = Object::shared(stage);
    Overlays::set(Overlays::ImageCropper, {.isOpen = &isShowing, .close = &close});
}

bool ImagePreviewCrop::isShowing() { return !instances().empty(); }

void ImagePreviewCrop::close()
{
    for (const auto& crop : instances())
        crop->onCancel();
}

void ImagePreviewCrop::construct()
{
    const auto stage = stageRef().lock();
    const int width = int(stage->width());
    const int height = int(stage->height());
    m_zoomPanCont = make<ZoomPanContainerExtended>(stage.get());
    m_zoomPanCont->setScaleMode(ScaleMode::FILL);
    m_zoomPanCont->setAllowHide(false);
    m_lightBoxMenu = make<LightboxMenu>();
    m_lightBoxMenu->stageRef = stage.get();
    m_lightBoxMenu->setSize(width, height);
    addChild(make<Box>(AppTheme::BLACK, width, height));
    addChild(m_zoomPanCont);
    addFrame(width, height);
    addChild(m_lightBoxMenu);
    addChild(make<Box>(AppTheme::BLACK, width, Config::APPLE_TOP_OFFSET()));
}

// As large as there is room between the top inset and the buttons; what is cut out lies within its lines.
void ImagePreviewCrop::addFrame(int viewWidth, int viewHeight)
{
    const int top = Config::APPLE_TOP_OFFSET();
    const int freeHeight = viewHeight - top - m_lightBoxMenu->buttonVerticalSize();
    int width = viewWidth - 2 * sideGap();
    int height = int(width * m_aspectRatio);
    if (height > freeHeight - 2 * sideGap()) {
        height = freeHeight - 2 * sideGap();
        width = int(height / m_aspectRatio);
    }
    const int x = (viewWidth - width) / 2;
    const int y = (freeHeight - height) / 2 + top;
    const int line = lineThickness();

    const auto frame = make<Sprite>();
    frame->graphics().beginFill(AppTheme::RED_MEDIUM);
    frame->graphics().drawRect(x, y, width, height);
    frame->graphics().drawRect(x + line, y + line, width - 2 * line, height - 2 * line);
    frame->graphics().endFill();
    addChild(frame);

    m_zoomPanCont->leftOffset = x + line;
    m_zoomPanCont->topOffset = y + line;
    m_zoomPanCont->setViewportSize(width - 2 * line, height - 2 * line);
}

void ImagePreviewCrop::display(const std::shared_ptr<ImageBitmapData>& image,
    const Callback<std::shared_ptr<ImageBitmapData>>& onOk, const Callback<>& onCancel)
{
    const auto stage = stageRef().lock();
    if (!stage)
        return;
    stage->addChild(shared(this));
    m_callbackOk = onOk;
    m_callbackCancel = onCancel;
    m_lightBoxMenu->setCallbacks(bind<&ImagePreviewCrop::onCancel>(this), bind<&ImagePreviewCrop::onOk>(this));
    m_lightBoxMenu->show();
    m_zoomPanCont->show();
    m_zoomPanCont->setBitmapData(image);
    m_zoomPanCont->activate();
}

std::shared_ptr<ImageBitmapData> ImagePreviewCrop::cutOut()
{
    const auto image = m_zoomPanCont->getBitmapData();
    if (!image)
        return nullptr;
    // The finger that taps OK may have drawn the picture off the frame's edge.
    m_zoomPanCont->settle();
    const QRectF part = m_zoomPanCont->getViewportRectForImage();
    const auto whole = [](double pixels) { return int(pixels + 0.001); };
    const QSize size(whole(part.width()), whole(part.height()));
    auto piece
        = make<ImageBitmapData>(QStringLiteral("ImagePreviewCrop.resultCroppedImage"), size.width(), size.height());
    piece->copyPixels(*image, {{whole(part.x()), whole(part.y())}, piece->rect().size()}, {0, 0});
    return piece;
}

void ImagePreviewCrop::onOk()
{
    const auto piece = cutOut();
    if (!piece)
        return onCancel();
    // Hidden first: the receiver may show it again.
    const auto callback = m_callbackOk;
    hide();
    callback(piece);
}

void ImagePreviewCrop::onCancel()
{
    const auto callback = m_callbackCancel;
    hide();
    callback();
}

void ImagePreviewCrop::hide()
{
    m_callbackOk = nullptr;
    m_callbackCancel = nullptr;
    m_zoomPanCont->deactivate();
    removeFromParent();
}

void ImagePreviewCrop::clearCurrent() { m_zoomPanCont->clear(); }

void ImagePreviewCrop::dispose()
{
    hide();
    m_lightBoxMenu->dispose();
    m_zoomPanCont->destroy();
}
