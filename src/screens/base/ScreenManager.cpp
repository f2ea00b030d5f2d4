#include "screens/base/ScreenManager.h"

#include "MobileGui.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/base/ScreenFactory.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "type/Screens.h"

#include <algorithm>

constinit Signal<QString> ScreenManager::S_SCREEN_INITED {"ScreenManager.S_SCREEN_INITED"};

namespace {
constexpr Rgb background = 0xF5F5F5;
// How far the old screen goes while the new one covers it.
constexpr double oldPart = 0.4;
}

ScreenManager::ScreenManager(QString name)
    : m_name(std::move(name))
{
}

void ScreenManager::construct()
{
    m_view = make<Sprite>();
    m_box = make<Sprite>();
    m_view->addChild(m_box);
    drawBackground();
    MobileGui::S_BACK_PRESSED.add(bind<&ScreenManager::onBackPressed>(this));
}

void ScreenManager::show(
    const ScreenClass* screen, const std::shared_ptr<ScreenData>& data, int direction, double seconds)
{
    if (m_disposed)
        return;
    Request request {screen, data, direction, seconds};
    if (!screen) {
        log(QStringLiteral("ERROR -> TRYING TO SHOW SCREEN WITH CLASS NULL"));
        request.screen = &Screens::RootScreen;
        request.data = nullptr;
    }
    if (!ScreenFactory::knows(*request.screen)) {
        log(QStringLiteral("no such screen"), request.screen->name());
        return;
    }
    m_request = request;
    log(QStringLiteral("show ") + request.screen->name(), request.data ? request.data->describe() : QString());
    if (m_busy) {
        m_waiting = Request {request.screen, request.data};
        return;
    }
    S_START_SHOW.invoke();
    m_busy = true;
    m_view->setVisible(true);
    const bool isSame = isSameScreen(request);
    m_identity = request.data ? request.data->identity() : QString();
    if (isSame) {
        m_current->deactivateScreen();
        activateCurrent();
        m_busy = false;
        Delayed::frames(1, bind<&ScreenManager::announceSame>(this));
        return;
    }
    if (m_current)
        leaveCurrent();
    Delayed::frames(1, bind<&ScreenManager::build>(this));
}

bool ScreenManager::isSameScreen(const Request& request) const
{
    return m_current && m_currentClass && m_currentClass->isA(*request.screen) && !m_identity.isEmpty() && request.data
        && request.data->identity() == m_identity;
}

void ScreenManager::leaveCurrent()
{
    const auto screen = m_current;
    takePicture(m_oldPicture, "ScreenManager.oldscreen", true);
    m_oldPicture->setPosition(0, 0);
    screen->deactivateScreen();
    if (!m_oldPicture->parent())
        m_box->addChild(m_oldPicture);
    screen->onHide();
    if (screen->params().doDisposeAfterClose || !screen->view())
        forget(m_currentClass);
    else
        screen->view()->removeFromParent();
}

void ScreenManager::build()
{
    // A request that comes during the slide changes m_request, not this one.
    m_shown = m_request;
    const Request request = m_request;
    const auto screen = keptOrNew(*request.screen);
    m_current = screen;
    m_currentClass = request.screen;
    screen->setInitialSize(m_width, m_height);
    screen->initScreen(request.data);
    S_SCREEN_INITED.invoke(request.screen->text());
    // Whoever hears of it may have cleared this layer.
    if (m_disposed || m_current != screen)
        return;
    screen->view()->setY(0);
    screen->setWidthAndHeight(m_width, m_height);
    // Built and painted at once, a large screen makes a long frame.
    Delayed::frames(1, bind<&ScreenManager::present>(this));
}

void ScreenManager::present()
{
    takePicture(m_newPicture, "ScreenManager.newscreen", false);
    m_box->addChild(m_newPicture);
    slide(0);
    const double frames = m_shown.seconds * (m_view->stage() ? m_view->stage()->frameRate() : 60);
    Tween::number(this, 0, 1,
        {.time = frames, .inFrames = true, .ease = Ease::SineOut, .onEnd = bind<&ScreenManager::complete>(this)},
        bind<&ScreenManager::slide>(this));
}

void ScreenManager::slide(double part)
{
    if (!m_newPicture)
        return;
    if (!m_oldPicture) {
        m_newPicture->setX(0);
        m_newPicture->setAlpha(part);
        return;
    }
    const int side = m_shown.direction == DIRECTION_RIGHT_LEFT ? 1 : -1;
    m_newPicture->setAlpha(1);
    m_newPicture->setX(side * m_width * (1 - part));
    m_oldPicture->setX(-side * int(oldPart * m_width) * part);
}

void ScreenManager::complete()
{
    const auto screen = m_current;
    if (screen && !screen->isDisposed()) {
        m_box->addChild(screen->view());
        screen->onShowComplete();
    }
    m_busy = false;
    activateCurrent();
    freePictures();
    if (m_waiting) {
        const Request next = *m_waiting;
        m_waiting.reset();
        show(next.screen, next.data);
    } else {
        S_COMPLETE_SHOW.invoke(m_currentClass);
    }
}

void ScreenManager::announceSame() { S_COMPLETE_SHOW.invoke(m_currentClass); }

std::shared_ptr<BaseScreen> ScreenManager::keptOrNew(const ScreenClass& screen)
{
    const auto found = std::ranges::find(m_kept, &screen, &Kept::screen);
    if (found != m_kept.end() && !found->instance->isDisposed())
        return found->instance;
    if (found != m_kept.end())
        m_kept.erase(found);
    const auto made = ScreenFactory::create(screen);
    m_kept.push_back({&screen, made});
    return made;
}

void ScreenManager::forget(const ScreenClass* screen)
{
    const auto kept = m_kept;
    std::erase_if(m_kept, [screen](const Kept& entry) { return entry.screen == screen; });
    for (const Kept& entry : kept)
        if (entry.screen == screen)
            entry.instance->dispose();
}

void ScreenManager::forgetAll()
{
    const auto kept = std::exchange(m_kept, {});
    for (const Kept& entry : kept)
        entry.instance->dispose();
    m_current = nullptr;
    m_currentClass = nullptr;
}

// Pictures of the layer's size, kept while they fit.
void ScreenManager::takePicture(std::shared_ptr<Picture>& holder, const char* name, bool keepBitmap)
{
    if (!holder)
        holder = make<Picture>(nullptr, true);
    auto bitmap = holder->bitmap();
    const bool fits = bitmap && !bitmap->isFree() && bitmap->width() == m_width && bitmap->height() == m_height;
    if (fits && keepBitmap) {
        if (m_current->params().transparentBg)
            bitmap->clear();
    } else {
        if (bitmap)
            bitmap->dispose();
        bitmap = make<ImageBitmapData>(QString::fromLatin1(name), m_width, m_height);
        holder->setBitmap(bitmap);
    }
    if (!m_current->view())
        return;
    m_current->startRenderingBitmap();
    bitmap->draw(*m_current->view(), {.quality = Quality::High, .smooth = true});
    m_current->stopRenderingBitmap();
}

void ScreenManager::freePictures()
{
    for (const auto& picture : {m_oldPicture, m_newPicture}) {
        if (!picture || !picture->bitmap())
            continue;
        picture->bitmap()->dispose();
        picture->setBitmap(nullptr);
    }
}

void ScreenManager::activateCurrent()
{
    if (m_current && m_isActive && (dontActivate || !MobileGui::isMainLayerCovered()))
        m_current->activateScreen();
}

void ScreenManager::activate()
{
    m_isActive = true;
    if (m_current && !m_busy && !m_current->isActivated())
        activateCurrent();
    MobileGui::S_BACK_PRESSED.add(bind<&ScreenManager::onBackPressed>(this));
}

void ScreenManager::deactivate()
{
    m_isActive = false;
    if (m_current)
        m_current->deactivateScreen();
    MobileGui::S_BACK_PRESSED.remove(bind<&ScreenManager::onBackPressed>(this));
}

void ScreenManager::onBackPressed()
{
    if (!m_ignoresBack && m_current)
        m_current->onBack();
}

void ScreenManager::setSize(int width, int height)
{
    m_width = width;
    m_height = height;
    drawBackground();
    if (!m_current || m_current->isDisposed())
        return;
    m_current->view()->setY(0);
    m_current->setWidthAndHeight(width, height);
}

void ScreenManager::setBackground(bool shown)
{
    if (!shown && !m_hasBackground)
        return;
    m_hasBackground = shown;
    drawBackground();
}

void ScreenManager::drawBackground()
{
    Graphics& graphics = m_view->graphics();
    graphics.clear();
    if (!m_hasBackground)
        return;
    graphics.fillRect(0, 0, m_width, m_height, background);
}

void ScreenManager::hide() { m_view->setVisible(false); }

void ScreenManager::refreshEachScreen()
{
    if (!LangManager::initialized())
        return;
    const auto kept = m_kept;
    for (const Kept& entry : kept)
        if (!entry.instance->isDisposed())
            entry.instance->drawViewLang();
}

void ScreenManager::cancelPending()
{
    Delayed::cancel(bind<&ScreenManager::build>(this));
    Delayed::cancel(bind<&ScreenManager::present>(this));
    Delayed::cancel(bind<&ScreenManager::announceSame>(this));
    Tween::stop(this);
    m_waiting.reset();
    m_busy = false;
}

void ScreenManager::disposeCurentScreen()
{
    cancelPending();
    freePictures();
    const auto screen = m_current;
    if (!screen)
        return;
    // It was being replaced: it has told all it had to tell.
    if (screen->isDisposed()) {
        m_current = nullptr;
        m_currentClass = nullptr;
        return;
    }
    // Older dialogs report 0 when they are closed from outside.
    if (m_currentClass->isA(Screens::PopupDialogBase))
        screen->onBack();
    if (m_current != screen)
        return;
    if (screen->params().doDisposeAfterClose) {
        screen->dispose();
        m_current = nullptr;
        m_currentClass = nullptr;
    } else {
        screen->deactivateScreen();
    }
}

void ScreenManager::clear()
{
    cancelPending();
    freePictures();
    for (auto* picture : {&m_oldPicture, &m_newPicture}) {
        if (*picture)
            (*picture)->removeFromParent();
        *picture = nullptr;
    }
    forgetAll();
}

void ScreenManager::dispose()
{
    if (m_disposed)
        return;
    disposeCurentScreen();
    m_disposed = true;
    S_START_SHOW.dispose();
    S_COMPLETE_SHOW.dispose();
    clear();
    MobileGui::S_BACK_PRESSED.remove(bind<&ScreenManager::onBackPressed>(this));
}

std::shared_ptr<BaseScreen> ScreenManager::getScreenByClass(const ScreenClass& screen) const
{
    for (const Kept& kept : m_kept)
        if (kept.screen->isA(screen))
            return kept.instance;
    return nullptr;
}

void ScreenManager::log(const QString& what, const QString& data) const
{
    echo(QStringLiteral("ScreenManager (") + m_name + QLatin1Char(')'), what, data);
}
