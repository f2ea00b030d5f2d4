/*
 * Runs one full-screen picture viewer behind the static LightBox functions, which forward to a
 * single Viewer made on first need; setStage() has to come first, as that Viewer is built from its
 * stage and layer. A page becomes current in select(), which shows the item's own bitmap at once
 * or starts a load whose answers come back through onPreview() and onPicture(). Closing has two
 * steps: close() ends the load and empties the queue at once, then the view fades and onFadedOut()
 * takes it off its layer.
 */
#include "gui/lightbox/LightBox.h"

#include "MobileGui.h"
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"
#include "gui/button/BitmapButton.h"
#include "gui/lightbox/LightBoxLoad.h"
#include "gui/lightbox/LightBoxQueue.h"
#include "gui/lightbox/LightBoxView.h"
#include "gui/lightbox/SaveOpenImageAction.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/contentProvider/IContentProvider.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/overlays/Overlays.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"

namespace {
constexpr double fadeInTime = 0.5;
constexpr double fadeOutTime = 0.3;

// One serves the whole run.
class Viewer : public Object {
public:
    Viewer(Stage* stage, const std::shared_ptr<Sprite>& layer)
        : m_stage(stage)
        , m_layer(layer)
    {
    }

    LightBoxQueue queue {};
    LightBoxView& view() const { return *m_view; }
    bool isShowing() const { return m_isShowing; }

    void show(
        const QString& url, const QString& title, bool followRotation, const std::shared_ptr<IContentProvider>& more);
    void preview(const std::shared_ptr<LightBoxItemVO>& item);
    void remove(const QString& url);
    void showCommunityLink(const QString& name);
    void showLink(const QString& link, const QString& text);
    void close();
    void activate();
    void deactivate();

protected:
    void construct() override;

private:
    void open(bool followRotation);
    void closeByUser();
    void onFlownOut();
    void onFadedOut();
    void clear();
    void clearHeader();
    void onStageTap(PointerEvent& event);
    void onProfile() { make<OpenOrbifynProfileAction>(m_communityName)->execute(); }
    void onLink();

    void select(int index, LightBoxView::Side from);
    void next() { turnPage(1); }
    void previous() { turnPage(-1); }
    void turnPage(int step);
    void updatePaging();
    void updateHeader();
    LightboxHeader::Actions currentImageActions() const;

    void showSmallPreview();
    void showPreview(const ImageBitmapData& small);
    void onPreview(ImageUse& preview);
    void onPicture(ImageUse& picture);
    void onListReady();
    void dropProvider();

    Stage* m_stage;
    std::shared_ptr<Sprite> m_layer;
    std::shared_ptr<LightBoxView> m_view {};
    std::shared_ptr<LightBoxLoad> m_load {};
    std::shared_ptr<IContentProvider> m_provider {};
    std::shared_ptr<LightBoxItemVO> m_item {}; // on show, also when it has left the queue
    LightBoxView::Side m_from = LightBoxView::InPlace; // where its picture comes in
    QString m_title {};
    QString m_communityName {};
    QString m_link {};
    bool m_isShowing = false;
    bool m_isCovered = false;
    bool m_isWaiting = false; // a tap closes
    bool m_isChanging = false; // to another item of which nothing is on show yet
};

void Viewer::construct()
{
    m_view = make<LightBoxView>(m_stage);
    m_view->zoom()->closeCallback = bind<&Viewer::onFlownOut>(this);
    m_view->zoom()->showNextFunction = bind<&Viewer::next>(this);
    m_view->zoom()->showPrevFunction = bind<&Viewer::previous>(this);
    m_view->controls()->onNext = bind<&Viewer::next>(this);
    m_view->controls()->onPrevious = bind<&Viewer::previous>(this);
    m_view->controls()->header()->S_ON_BACK.add(bind<&Viewer::closeByUser>(this));
    m_load = make<LightBoxLoad>();
    m_load->onPicture = bind<&Viewer::onPicture>(this);
    m_load->onPreview = bind<&Viewer::onPreview>(this);
    // show() sets no arrows itself: after opening they wait for the load's answer, a finished list
    // or a removed item.
    m_load->onAnswer = bind<&Viewer::updatePaging>(this);
    m_load->onWait = bind<&LightBoxControls::showWaiting>(m_view->controls().get());
}

// --- Opening and closing ---

void Viewer::show(
    const QString& url, const QString& title, bool followRotation, const std::shared_ptr<IContentProvider>& more)
{
    const int position = queue.positionOf(url);
    // While a list is still loading, an address that is not queued is ignored. Otherwise the
    // viewer opens even without it, so that the list in `more` can fill it.
    if (position < 0 && m_provider)
        return;
    open(followRotation);
    if (!title.isEmpty())
        m_title = title;
    // Matters when select() finds no item and returns before it touches the flags: a tap can then
    // still close the empty viewer.
    m_isWaiting = !m_view->getBitmapData();
    select(position, LightBoxView::InPlace);
    updateHeader();
    if (!more)
        return;
    // Comes before setListIsLoading(true), because dropping an earlier provider switches that
    // spinner off.
    dropProvider();
    m_provider = more;
    m_view->controls()->setListIsLoading(true);
    more->S_COMPLETE().add(bind<&Viewer::onListReady>(this));
    more->S_ERROR().add(bind<&Viewer::dropProvider>(this));
    more->execute();
}

void Viewer::preview(const std::shared_ptr<LightBoxItemVO>& item)
{
    queue.clear();
    queue.append(item);
    open(false);
    // open() changes nothing in the header when the viewer is already showing, so the title of the
    // earlier show() has to go here.
    clearHeader();
    select(0, LightBoxView::InPlace);
}

void Viewer::open(bool followRotation)
{
    m_view->open(followRotation);
    if (m_isShowing)
        return;
    m_isShowing = true;
    // A fade-out still running would end in onFadedOut() and take the reopened view away. The
    // alpha stays where that fade had got to, say 0.4, and rises from there; only a view that was
    // off its layer starts at 0.
    Tween::stop(m_view.get());
    if (m_view->parent())
        clear(); // it was about to fade out
    else
        m_view->setAlpha(0);
    // What covers it announces only its own coming and going.
    if (MobileGui::dialogShowed || ServiceScreenManager::hasOpenedDialog)
        deactivate();
    else
        activate();
    Tween::to(m_view, {.time = fadeInTime, .alpha = 1});
    m_layer->addChild(m_view);
    PointerManager::addTap(m_stage, bind<&Viewer::onStageTap>(this));
    LightBox::S_LIGHTBOX_OPENED.invoke();
}

void Viewer::close()
{
    // Calls neither onOk nor onCancel; closeByUser() adds the cancelling. The picture is left to
    // clear(), after the fade.
    if (!m_isShowing)
        return;
    m_isShowing = false;
    m_isWaiting = false;
    m_isChanging = false;
    PointerManager::removeTap(m_stage, bind<&Viewer::onStageTap>(this));
    m_load->cancel();
    dropProvider();
    m_item = nullptr;
    queue.clear();
    m_view->close();
    m_view->controls()->setCounter({});
    Tween::stop(m_view.get());
    Tween::to(m_view, {.time = fadeOutTime, .alpha = 0, .onEnd = bind<&Viewer::onFadedOut>(this)});
}

void Viewer::onFadedOut()
{
    clear();
    m_view->removeFromParent();
    LightBox::S_LIGHTBOX_CLOSED.invoke();
}

void Viewer::clear()
{
    m_view->takeOff();
    clearHeader();
}

void Viewer::clearHeader()
{
    m_title.clear();
    m_view->controls()->header()->clear();
}

void Viewer::closeByUser()
{
    if (!m_isShowing)
        return;
    // Copied first, since close() lets go of m_item. It is called last, when the viewer is closed
    // and bare: called earlier, it could open a new picture that takeOff() would then remove.
    const auto onCancel = m_item ? m_item->onCancel : Callback<>();
    close();
    m_view->takeOff();
    onCancel();
}

void Viewer::onFlownOut()
{
    // Stands apart from closeByUser(), which returns early when the viewer has been closed already
    // and would leave the picture in the view.
    m_view->takeOff();
    closeByUser();
}

// Lets the user leave a picture that does not come.
void Viewer::onStageTap(PointerEvent& event)
{
    const bool isButton = std::dynamic_pointer_cast<BitmapButton>(event.target) != nullptr
        || m_view->controls()->header()->hasButtonAt(event.stage);
    // m_isChanging lasts from select() until a preview or picture is on show, and during that time
    // a tap does not close. Buttons are left out because the stage hears their taps too: an arrow
    // would turn the page and close the viewer.
    if (m_isWaiting && !m_isChanging && !m_isCovered && !isButton)
        closeByUser();
}

void Viewer::remove(const QString& url)
{
    if (queue.positionOf(url) < 0)
        return;
    // Removing the item on show counts as the user's cancel: the whole viewer closes and the
    // item's onCancel runs. For another item only the arrows and the counter change.
    if (m_item && m_item->url == url) {
        closeByUser();
        return;
    }
    queue.remove(url);
    updatePaging();
}

void Viewer::showCommunityLink(const QString& name)
{
    m_communityName = name;
    m_view->controls()->showButton(Lang::openProfile, bind<&Viewer::onProfile>(this));
}

void Viewer::showLink(const QString& link, const QString& text)
{
    // Shares one button with showCommunityLink(), so the later call replaces the text and the
    // action of the earlier one.
    m_link = link;
    m_view->controls()->showButton(text, bind<&Viewer::onLink>(this));
}

void Viewer::onLink() { Application::openLink(m_link); }

void Viewer::activate()
{
    m_isCovered = false;
    m_view->activate();
}

void Viewer::deactivate()
{
    // The stage's tap listener stays registered while something covers the viewer, so onStageTap()
    // needs this flag to ignore those taps.
    m_isCovered = true;
    m_view->deactivate();
}

// --- Pages ---

void Viewer::select(int index, LightBoxView::Side from)
{
    const auto item = queue.select(index);
    if (!item)
        return;
    // Cancelled before m_item changes, or the former item's picture could land on this page.
    m_load->cancel();
    m_item = item;
    // Kept for later, because a loaded picture arrives long after this call but must still come in
    // from the side of the page turn.
    m_from = from;
    m_isChanging = true;
    m_view->takeOff();
    m_view->controls()->setCounter(queue.counter());
    m_view->controls()->setConfirmation(item->onCancel, item->onOk);
    if (item->bitmapData) {
        m_isWaiting = false;
        m_isChanging = false;
        // The empty second argument stands where onPicture() hands over its ImageUse: this bitmap
        // comes with the item, not from a load.
        m_view->showPicture(item->bitmapData, {}, from);
        return;
    }
    // Set before start(), or an answer given inside that call would be overwritten and a finished
    // page would count as waiting.
    m_isWaiting = true;
    if (!LightBoxLoad::isInMemory(item->url))
        showSmallPreview();
    m_load->start(item);
}

void Viewer::turnPage(int step)
{
    // Done before the check for a neighbour, so the touch state is also reset when there is no
    // page to turn to.
    m_view->zoom()->resetTouchPoints();
    m_view->zoom()->forceCheckBounds();
    if (step > 0 ? !queue.hasNext() : !queue.hasPrevious())
        return;
    // Has to precede select(), which takes the old picture off. With step 1 the old one leaves to
    // the left and the new one enters from the right; with -1 it is the other way round.
    m_view->slideOut(step > 0 ? LightBoxView::Left : LightBoxView::Right);
    select(queue.index() + step, step > 0 ? LightBoxView::Right : LightBoxView::Left);
    updatePaging();
    updateHeader();
}

void Viewer::updatePaging()
{
    m_view->controls()->setArrows(queue.hasPrevious(), queue.hasNext());
    m_view->controls()->setCounter(queue.counter());
}

// With each page, or its actions would work on another picture than the one on show.
void Viewer::updateHeader()
{
    if (!m_title.isEmpty())
        m_view->controls()->header()->setData(m_title, currentImageActions());
}

LightboxHeader::Actions Viewer::currentImageActions() const
{
    if (!m_item)
        return {};
    // A copy, so that the save action added below does not pile up in the item each time its page
    // is shown.
    LightboxHeader::Actions actions = m_item->imageActions;
    actions.push_back(make<SaveOpenImageAction>(m_item->url, m_view));
    return actions;
}

// --- Pictures ---

void Viewer::showSmallPreview()
{
    if (const auto small = ImageManager::getImageFromCache(m_item->smallPreview))
        showPreview(*small);
}

void Viewer::showPreview(const ImageBitmapData& small)
{
    m_view->showPreview(small, m_from);
    // m_isWaiting stays true: from here until the full picture comes, a tap on the preview closes
    // the viewer.
    m_isChanging = false;
}

void Viewer::onPreview(ImageUse& preview)
{
    // Skipped once the small preview from the cache is on show, so one preview does not replace
    // another.
    if (m_isChanging)
        showPreview(*preview.bitmap());
}

void Viewer::onPicture(ImageUse& picture)
{
    // The user has thrown its preview away.
    if (m_view->zoom()->isFlyingOut())
        return;
    m_isWaiting = false;
    m_isChanging = false;
    // The bitmap is fetched before the ImageUse is moved into the view. A null bitmap means that
    // the load ended without a picture.
    if (const auto bitmap = picture.bitmap())
        m_view->showPicture(bitmap, std::move(picture), m_from);
    else
        m_view->showMissing(m_from);
    m_view->controls()->header()->updateButtons();
}

void Viewer::onListReady()
{
    int number = 0;
    for (const auto& image : m_provider->getResult())
        queue.append(std::make_shared<LightBoxItemVO>(
            LightBox::Item {.url = image->getURL(), .name = QString::number(number++)}));
    // Only after the loop, as it disposes the provider whose result is being read.
    dropProvider();
    // Nothing was selected so far, so the list's first picture opens. Otherwise the page on show
    // stays and the new ones only extend the queue.
    if (queue.index() < 0) {
        select(0, LightBoxView::InPlace);
        updateHeader();
    }
    updatePaging();
}

void Viewer::dropProvider()
{
    // Emptying the member first makes a repeated call harmless. This also handles S_ERROR: a
    // failed list ends its spinner and leaves the queued pages as they are.
    const auto provider = std::exchange(m_provider, nullptr);
    if (!provider)
        return;
    provider->S_COMPLETE().remove(bind<&Viewer::onListReady>(this));
    provider->S_ERROR().remove(bind<&Viewer::dropProvider>(this));
    provider->dispose();
    m_view->controls()->setListIsLoading(false);
}

struct Place {
    Stage* stage = nullptr;
    std::shared_ptr<Sprite> layer {};
    std::shared_ptr<Viewer> viewer {}; // made when it is first needed: the app's start has enough to do
};

Place& place()
{
    static auto* place = new Place;
    return *place;
}

Viewer& viewer()
{
    if (!place().viewer)
        place().viewer = make<Viewer>(place().stage, place().layer);
    return *place().viewer;
}
}

void LightBox::setStage(Stage* stage, const std::shared_ptr<Sprite>& layer)
{
    if (!stage || !layer)
        return;
    // Assigning a new Place also lets go of an earlier viewer; the next call that needs one builds
    // it on the new stage and layer.
    place() = {stage, layer};
    Overlays::set(Overlays::ImageViewer,
        {.isOpen = &LightBox::isShowing,
            .close = &LightBox::close,
            .activate = &LightBox::activate,
            .deactivate = &LightBox::deactivate});
}

void LightBox::add(const Item& item) { viewer().queue.add(item); }

void LightBox::remove(const QString& url) { viewer().remove(url); }

void LightBox::disposeVOs()
{
    // Checked first so that clearing does not build a viewer. A picture on show stays, since
    // m_item holds it apart from the queue.
    if (place().viewer)
        viewer().queue.clear();
}

void LightBox::show(
    const QString& url, const QString& title, bool followRotation, const std::shared_ptr<IContentProvider>& more)
{
    viewer().show(url, title, followRotation, more);
}

void LightBox::previewBitmap(
    const std::shared_ptr<ImageBitmapData>& bitmap, const Callback<>& onOk, const Callback<>& onCancel)
{
    viewer().preview(std::make_shared<LightBoxItemVO>(
        Item {.url = QStringLiteral("preview_bmd"), .onOk = onOk, .onCancel = onCancel}, bitmap));
}

void LightBox::showCommunityLink(const QString& userOrbifynName)
{
    // Only a null name is skipped; an empty one that is not null still brings up the button.
    if (!userOrbifynName.isNull())
        viewer().showCommunityLink(userOrbifynName);
}

void LightBox::showLink(const QString& link, const QString& text) { viewer().showLink(link, text); }

// Already false during the fade-out, and asking does not build a viewer.
bool LightBox::isShowing() { return place().viewer && viewer().isShowing(); }

void LightBox::close()
{
    if (isShowing())
        viewer().close();
}

void LightBox::activate() { viewer().activate(); }

void LightBox::deactivate() { viewer().deactivate(); }
