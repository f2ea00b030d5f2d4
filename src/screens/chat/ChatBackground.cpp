/*
 * Draws a plain rectangle and lays at most one picture over it. update() picks the source and
 * remembers it in m_wanted, which both prevents needless reloading and lets onLoaded() recognise a
 * late answer. A picture that does not come within the load call starts transparent and fades in
 * once reveal() has been called, whichever of the two happens last. setSize() comes before
 * update(), as pictures are cut to the stored size.
 */
#include "screens/chat/ChatBackground.h"

#include "data/ChatBackgroundCollection.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/Assets.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/ColorUtils.h"
#include "vo/ChatVO.h"
#include "vo/chat/ChatSettingsModel.h"

namespace {
constexpr double fadeTime = 0.5;
}

void ChatBackground::construct()
{
    Sprite::construct();
    clear();
}

void ChatBackground::setSize(int width, int height, int top)
{
    m_top = top;
    // A new top alone moves nothing that is on show; it counts from the next loaded picture on.
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    graphics().clear();
    graphics().fillRect(0, 0, width, height, PLAIN);
    // This also empties m_wanted, so the next update() that wants a picture fetches it again
    // instead of returning early. Until then the old one stays.
    forget(); // the picture is scaled anew
}

void ChatBackground::update(const ChatVO* chat, const ChatSettingsModel* settings)
{
    const QString url = chat ? chat->settings.backgroundURL() : QString();
    const auto* builtIn
        = url.isEmpty() && settings ? ChatBackgroundCollection::getBackground(settings->chatBackId) : nullptr;
    m_textColour = builtIn ? builtIn->invertedColor : AppTheme::WHITE;
    const QString wanted = builtIn ? builtIn->id : url;
    if (wanted == m_wanted)
        return;
    forget();
    m_wanted = wanted;
    m_isLate = false;
    if (builtIn) {
        const auto picture = Assets::getBackground(builtIn->big);
        show(*picture, 0);
        Assets::removeBackground(picture);
    } else if (url.isEmpty()) {
        clear();
    } else {
        ImageManager::loadImage(url, bind<&ChatBackground::onLoaded>(this));
        // Set only after the call: a picture delivered while loadImage() still runs finds false
        // here and appears without a fade.
        m_isLate = true;
    }
}

void ChatBackground::onLoaded(const QString& url, ImageUse& picture, bool success)
{
    // On failure the previous picture stays, since clear() runs only within show().
    if (url == m_wanted && success)
        show(*picture.bitmap(), m_top);
}

void ChatBackground::forget()
{
    ImageManager::cancelLoad(m_wanted, bind<&ChatBackground::onLoaded>(this));
    m_wanted.clear();
}

void ChatBackground::show(const Pixels& picture, int top)
{
    clear();
    m_picture = make<Picture>(UI::drawAreaCentered(picture, m_width, m_height));
    m_picture->setY(top);
    m_brightness = ColorUtils::getAverageColorBrightness(*m_picture);
    addChild(m_picture);
    if (m_isLate)
        m_picture->setAlpha(0);
    if (m_isLate && m_isRevealed)
        fadeIn();
    onPictureShown();
}

void ChatBackground::clear()
{
    m_brightness = ColorUtils::getColorBrightness(PLAIN);
    if (const auto picture = std::exchange(m_picture, nullptr))
        UI::destroy(picture);
}

void ChatBackground::reveal()
{
    // With no picture yet, the flag alone is enough: show() will see it and start the fade itself.
    if (std::exchange(m_isRevealed, true) || !m_picture || !m_isLate)
        return;
    fadeIn();
}

void ChatBackground::fadeIn() { Tween::to(m_picture, {.time = fadeTime, .alpha = 1}); }

void ChatBackground::dispose()
{
    forget();
    clear();
    removeFromParent();
}
