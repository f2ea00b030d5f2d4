/*
 * Shows one picture at a time in layers: background, zoomable picture, fading preview, leaving
 * pictures and controls. showPicture(), showMissing() and showPreview() all end in show(), which
 * hands the bitmap to m_zoom and keeps its use in m_use and its sort in m_kind. slideOut() and the
 * preview's fading work on snapshots, so the real bitmap can be given back while they still move.
 * place() fits all layers to the stage and to the phone's turn.
 */
#include "gui/lightbox/LightBoxView.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/lightbox/UI.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "shapes/Box.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"

namespace {
constexpr double previewFadeTime = 0.6;
constexpr int slideFrames = 20;
}

void LightBoxView::construct()
{
    Sprite::construct();
    m_background = make<Box>(0, m_stage->width(), m_stage->height());
    m_zoom = make<ZoomPanContainer>(m_stage);
    m_zoom->setUsePagination(true);
    m_zoom->tapCallback = bind<&LightBoxView::onTap>(this);
    m_zoom->dragOpacityCallback = bind<&LightBoxView::onDragOpacity>(this);
    m_fading = make<Picture>();
    // This layer and m_leaving lie above m_zoom, so they must let the pointer through for the
    // fingers to reach the picture.
    m_fading->setTakesPointer(false);
    m_leaving = make<Sprite>();
    m_leaving->setTakesPointer(false);
    m_controls = make<LightBoxControls>(m_stage);
    // The order is the stacking order, from the bottom to the top.
    for (const auto& child : Nodes {m_background, m_zoom, m_fading, m_leaving, m_controls})
        addChild(child);
}

// --- Place on the phone ---

void LightBoxView::open(bool followRotation)
{
    m_followsRotation = followRotation && Config::PLATFORM_APPLE(); // elsewhere the whole app turns
    removeFading();
    m_zoom->setDistanceOpacity(1);
    m_controls->reset();
    // Reads m_followsRotation, so that is set first. Nothing is animated on opening.
    place(false);
    NativeExtensionController::S_ORIENTATION_CHANGE.add(bind<&LightBoxView::onOrientationChange>(this));
}

void LightBoxView::close()
{
    NativeExtensionController::S_ORIENTATION_CHANGE.remove(bind<&LightBoxView::onOrientationChange>(this));
    m_followsRotation = false;
    removeFading();
    m_zoom->deactivate();
    m_zoom->resetTouchPoints();
    m_controls->setConfirmation({}, {});
    m_controls->hideButton();
}

// Turns the view, moves it back onto the stage and gives each layer the turned size. With turning
// set, the picture is animated from the old angle to the new one.
void LightBoxView::place(bool turning)
{
    const QString orientation = m_followsRotation ? MobileGui::currentOrientation : QString();
    const ViewTurn turn = ViewTurn::of(orientation);
    const QSize stage = m_stage->size();
    // On its side the view swaps its measures: a stage of 400 x 800 gives a view of 800 x 400.
    const QSize size = turn.degrees == 0 ? stage : stage.transposed();
    // Read before setRotation() overwrites it, as the animation needs the angle it starts from.
    const double before = rotation();
    setRotation(turn.degrees);
    // The view turns about its upper left corner and would leave the stage. On a stage of 400 x
    // 800, a turn of 90 puts it at x from -400 to 0, so it moves right by 400; a turn of -90 puts
    // it at y from -800 to 0, so it moves down by 800.
    setPosition(turn.degrees > 0 ? stage.width() : 0, turn.degrees < 0 ? stage.height() : 0);
    // It would lie across the turned view.
    if (turn.degrees != 0 && DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
    m_background->setWidth(size.width());
    m_background->setHeight(size.height());
    m_controls->setSize(size, turn);
    m_zoom->setOrientation(orientation);
    // A signal that leaves the angle as it was only sets the size again.
    if (turning && before != turn.degrees)
        m_zoom->animateImageRotation(size.width(), size.height(), before, turn.degrees);
    else
        m_zoom->setViewportSize(size.width(), size.height());
}

void LightBoxView::onDragOpacity(double opacity)
{
    m_background->setAlpha(opacity);
    m_controls->follow(opacity);
}

// --- The picture ---

void LightBoxView::showPicture(const std::shared_ptr<ImageBitmapData>& bitmap, ImageUse use, Side from)
{
    show(bitmap, std::move(use), Kind::Picture, from);
}

void LightBoxView::showMissing(Side from)
{
    // The shorter side, so that the square icon fits whether the view is upright or turned.
    const int side = int(std::min(m_zoom->viewWidth(), m_zoom->viewHeight()));
    const auto icon = drawIcon(IconId::EmptyImage, side, side);
    show(icon, ImageUse(icon), Kind::Missing, from);
}

void LightBoxView::showPreview(const ImageBitmapData& small, Side from)
{
    // The view shows its own copy, so the preview does not depend on how long the caller keeps the
    // small bitmap.
    const auto copy = make<ImageBitmapData>(QStringLiteral("LightBox.showPreview"), small.width(), small.height());
    copy->copyPixels(small, small.rect(), {0, 0});
    show(copy, ImageUse(copy), Kind::Preview, from);
}

void LightBoxView::show(const std::shared_ptr<ImageBitmapData>& bitmap, ImageUse use, Kind kind, Side from)
{
    // Must come first: it draws what m_zoom still shows and reads the old m_kind, and both are
    // replaced below.
    fadePreview();
    m_zoom->show(m_followsRotation);
    if (from == InPlace) {
        m_zoom->setBitmapData(bitmap);
    } else {
        // It frees what it shows, but that belongs to m_use.
        m_zoom->setBitmapData(nullptr);
        m_zoom->setBitmapDataWithTransition(bitmap, from);
    }
    // Replaced only now that m_zoom no longer shows the bitmap which the former use stands for.
    m_use = std::move(use);
    m_kind = kind;
    if (m_isActive)
        m_zoom->activate();
}

std::shared_ptr<ImageBitmapData> LightBoxView::getBitmapData() const
{
    // Null for a preview or a placeholder, so that neither can be taken for the picture, for
    // example when saving.
    return m_kind == Kind::Picture ? m_zoom->getBitmapData() : nullptr;
}

void LightBoxView::takeOff()
{
    // m_zoom lets go of the bitmap before its use is released; the other way round it would still
    // show a bitmap that has been given back.
    m_zoom->setBitmapData(nullptr);
    m_use.release();
    m_kind = Kind::Picture;
}

void LightBoxView::fadePreview()
{
    removeFading();
    if (m_kind != Kind::Preview || !m_zoom->getBitmapData())
        return;
    // A snapshot of the whole viewport at the present zoom and place, so the fade begins exactly
    // as the preview looked.
    const auto look = make<ImageBitmapData>(
        QStringLiteral("Lightbox.lastPreviewBD"), int(m_zoom->viewWidth()), int(m_zoom->viewHeight()));
    look->draw(*m_zoom, {.matrix = m_zoom->matrix()});
    m_fading->setBitmap(look);
    m_fading->setAlpha(1);
    m_fading->setVisible(true);
    Tween::to(m_fading, {.time = previewFadeTime, .alpha = 0, .onEnd = bind<&LightBoxView::removeFading>(this)});
}

void LightBoxView::removeFading()
{
    // Stopped first, or the old tween would go on changing the alpha of the next snapshot.
    Tween::stop(m_fading.get());
    UI::replaceBitmap(*m_fading, nullptr);
}

// --- Turning the page ---

QRectF LightBoxView::visiblePart() const
{
    const QRectF port(0, m_zoom->topOffset, m_zoom->viewWidth(), m_zoom->viewHeight());
    // Whole pixels, so that the snapshot's size and its position agree with what was on show.
    return QRectF(port.intersected(m_zoom->measure()).toRect());
}

// Replaces the picture by a snapshot of its visible part and moves that out. m_zoom is empty
// afterwards and ready for the next picture.
void LightBoxView::slideOut(Side to)
{
    const QRectF part = visiblePart();
    if (part.isEmpty())
        return;
    const auto look = make<ImageBitmapData>(QStringLiteral("LightBox.slideOut"), int(part.width()), int(part.height()));
    look->draw(
        *m_zoom, {.matrix = m_zoom->matrix().then(Matrix::translation(-part.x(), -part.y())), .quality = Quality::Low});
    // Each slide gets a Picture of its own, so quick paging can have several on their way at once.
    const auto picture = make<Picture>(look);
    picture->setPosition(part.x(), part.y());
    m_leaving->addChild(picture);
    m_zoom->deactivate();
    takeOff();
    // The target lies just outside the view: a part 300 wide ends at x = -300 on the left, or at
    // the view's width on the right.
    Tween::to(picture,
        {.time = slideFrames,
            .inFrames = true,
            .ease = Ease::ExpoOut,
            .x = to == Left ? -part.width() : m_zoom->viewWidth(),
            .onEnd = bind<&LightBoxView::onSlidOut>(this)});
}

// The first that left is the first to arrive.
void LightBoxView::onSlidOut()
{
    // All slides take the same number of frames, so they end in the order in which they were
    // added, and child 0 is the one that is done.
    const auto picture = std::dynamic_pointer_cast<Picture>(m_leaving->childAt(0));
    UI::destroy(picture);
}

// --- Input ---

void LightBoxView::activate()
{
    m_isActive = true;
    m_controls->activate();
    // An empty m_zoom stays inactive; show() activates it later, going by m_isActive.
    if (m_zoom->getBitmapData())
        m_zoom->activate();
}

void LightBoxView::deactivate()
{
    m_isActive = false;
    m_controls->deactivate();
    m_zoom->deactivate();
    m_zoom->resetTouchPoints();
}
