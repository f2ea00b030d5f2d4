/*
 * Shows a picture that can be moved under a fixed frame and copies what lies within the frame into
 * a new bitmap. setStage() must come before display(), and the stage's children serve as the list
 * of open croppers. The user's choice ends in onOk() or onCancel(), which hide the overlay before
 * they call back. When leave() closes it instead, a copy of the picture is first put aside under
 * its purpose for takeInterrupted().
 */
#include "gui/tools/ImagePreviewCrop.h"

#include "Config.h"
#include "gui/lightbox/LightboxMenu.h"
#include "gui/lightbox/ZoomPanContainerExtended.h"
#include "platform/Nodes.h"
#include "platform/Stage.h"
#include "shapes/Box.h"
#include "sys/auth/OfSession.h"
#include "sys/overlays/Overlays.h"
#include "sys/theme/AppTheme.h"

namespace {
int lineThickness() { return Config::fingers(0.05); }
int sideGap() { return Config::MARGIN() * 6; }

struct Interrupted {
    QString purpose {};
    std::shared_ptr<ImageBitmapData> picture {};
};
// One place for all purposes: a later interruption replaces the picture of an earlier one.
constinit OfSession<Interrupted> interrupted;

std::weak_ptr<Stage>& stageRef()
{
    static auto* stage = new std::weak_ptr<Stage>;
    return *stage;
}

std::vector<std::shared_ptr<ImagePreviewCrop>> instances()
{
    // Collected before anything is closed, since closing takes a cropper off the stage and would
    // change the children during the loop.
    std::vector<std::shared_ptr<ImagePreviewCrop>> shown;
    if (const auto stage = stageRef().lock())
        for (const auto& child : stage->children())
            if (const auto crop = std::dynamic_pointer_cast<ImagePreviewCrop>(child))
                shown.push_back(crop);
    return shown;
}
}

// A ratio of 0 or less becomes a square, because placeFrame() divides by it.
ImagePreviewCrop::ImagePreviewCrop(double aspectRatio, QString purpose)
    : m_aspectRatio(aspectRatio > 0 ? aspectRatio : 1)
    , m_purpose(std::move(purpose))
{
}

void ImagePreviewCrop::setStage(Stage* stage)
{
    stageRef() = Object::shared(stage);
    Overlays::set(Overlays::ImageCropper, {.isOpen = &isShowing, .close = &close, .leave = &leave});
}

bool ImagePreviewCrop::isShowing() { return !instances().empty(); }

void ImagePreviewCrop::close()
{
    for (const auto& crop : instances())
        crop->onCancel();
}

void ImagePreviewCrop::leave()
{
    for (const auto& crop : instances()) {
        const auto picture = crop->m_zoomPanCont->getBitmapData();
        // Copied before onCancel(), whose receiver may free the picture with clearCurrent().
        // Without a purpose nobody could ask for it later, so nothing is kept.
        if (picture && !crop->m_purpose.isEmpty())
            interrupted()
                = {crop->m_purpose, make<ImageBitmapData>(QStringLiteral("ImagePreviewCrop.interrupted"), picture)};
        crop->onCancel();
    }
}

std::shared_ptr<ImageBitmapData> ImagePreviewCrop::takeInterrupted(const QString& purpose)
{
    // The place is emptied as the picture is handed out, so a second call gets null.
    return isInterrupted(purpose) ? std::exchange(interrupted(), {}).picture : nullptr;
}

bool ImagePreviewCrop::isInterrupted(const QString& purpose) { return interrupted().purpose == purpose; }

void ImagePreviewCrop::construct()
{
    Overlay::construct();
    m_ground = make<Box>(AppTheme::BLACK, 1, 1);
    m_zoomPanCont = make<ZoomPanContainerExtended>(stageRef().lock().get());
    m_zoomPanCont->setScaleMode(ScaleMode::FILL);
    m_zoomPanCont->setAllowHide(false);
    m_lightBoxMenu = make<LightboxMenu>();
    m_frame = make<Sprite>();
    m_statusBand = make<Box>(AppTheme::BLACK, 1, 1);
    // The order is the depth: the frame lies over the picture, the buttons over the frame, and the
    // band over them all.
    for (const auto& part : Nodes {m_ground, m_zoomPanCont, m_frame, m_lightBoxMenu, m_statusBand})
        addChild(part);
}

void ImagePreviewCrop::layOut(QSize stage)
{
    m_ground->setWidth(stage.width());
    m_ground->setHeight(stage.height());
    m_statusBand->setWidth(stage.width());
    m_statusBand->setHeight(Config::APPLE_TOP_OFFSET());
    m_lightBoxMenu->setSize(stage.width(), stage.height());
    placeFrame(stage);
}

// As large as there is room between the top inset and the buttons; what is cut out lies within its lines.
void ImagePreviewCrop::placeFrame(QSize view)
{
    const int top = Config::APPLE_TOP_OFFSET();
    const int freeHeight = view.height() - top - m_lightBoxMenu->buttonVerticalSize();
    int width = view.width() - 2 * sideGap();
    int height = int(width * m_aspectRatio);
    // The width is tried first; if the frame is then too high, the height is set and the width
    // follows from it. In a view 400 wide with gaps of 50 and a ratio of 2, 300 wide would be 600
    // high; with 500 free it becomes 400 high and 200 wide.
    if (height > freeHeight - 2 * sideGap()) {
        height = freeHeight - 2 * sideGap();
        width = int(height / m_aspectRatio);
    }
    const int x = (view.width() - width) / 2;
    const int y = (freeHeight - height) / 2 + top;
    const int line = lineThickness();

    Graphics& frame = m_frame->graphics();
    frame.clear();
    // Both rectangles belong to one fill, so the inner one leaves a hole: just the lines are
    // painted and the picture shows through.
    frame.beginFill(AppTheme::RED_MEDIUM);
    frame.drawRect(x, y, width, height);
    frame.drawRect(x + line, y + line, width - 2 * line, height - 2 * line);
    frame.endFill();

    m_zoomPanCont->moveViewport(QRectF(x + line, y + line, width - 2 * line, height - 2 * line));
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
    // Comes after the overlay is on the stage, so a listener that asks isShowing() gets true.
    // hide() likewise reports after it has left.
    Overlays::S_COVER.invoke();
}

std::shared_ptr<ImageBitmapData> ImagePreviewCrop::cutOut()
{
    const auto image = m_zoomPanCont->getBitmapData();
    if (!image)
        return nullptr;
    // The finger that taps OK may have drawn the picture off the frame's edge.
    m_zoomPanCont->settle();
    const QRectF part = m_zoomPanCont->getViewportRectForImage();
    // Rounds down, but with a little to spare, so that 299.9996 from an inexact product still
    // counts as 300 pixels.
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
    // With no picture there is nothing to cut out, so OK counts as a cancel and the caller still
    // gets an answer.
    if (!piece)
        return onCancel();
    // Hidden first: the receiver may show it again.
    const auto callback = m_callbackOk;
    hide();
    callback(piece);
}

void ImagePreviewCrop::onCancel()
{
    // Copied, because hide() empties both callbacks.
    const auto callback = m_callbackCancel;
    hide();
    callback();
}

void ImagePreviewCrop::hide()
{
    m_callbackOk = nullptr;
    m_callbackCancel = nullptr;
    m_zoomPanCont->deactivate();
    // dispose() calls this for a cropper that is not on show as well; then there is no change of
    // cover to report.
    if (!parent())
        return;
    removeFromParent();
    Overlays::S_COVER.invoke();
}

// Hiding leaves the picture in place, so whoever keeps the cropper for later calls this to let it
// go.
void ImagePreviewCrop::clearCurrent() { m_zoomPanCont->clear(); }

void ImagePreviewCrop::dispose()
{
    // Drops the callbacks too, so a caller still waiting gets no answer.
    hide();
    m_lightBoxMenu->dispose();
    m_zoomPanCont->destroy();
}
