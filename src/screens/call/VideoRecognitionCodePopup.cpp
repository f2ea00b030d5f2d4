/*
 * Covers its area with a plain ground, writes a code in the middle and offers a close button.
 * setSizes and display each store what they get and redraw the code, since the text wraps at the
 * width. A tap on the close button is just announced through POPUP_CLOSE; the listener has to call
 * destroy.
 */
#include "screens/call/VideoRecognitionCodePopup.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "screens/call/callFaces.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb codeColour = 0xE6EAED;
}

void VideoRecognitionCodePopup::construct()
{
    Sprite::construct();
    m_code = make<Picture>();
    m_close = make<IconButton>(IconId::ClosePopupButton, Config::FINGER_SIZE());
    m_close->tapCallback = bind<&VideoRecognitionCodePopup::onClose>(this);
    addChild(m_code);
    addChild(m_close);
}

void VideoRecognitionCodePopup::setSizes(int width, int height)
{
    m_size = {width, height};
    // Without this a smaller ground would be drawn over the larger former one.
    graphics().clear();
    graphics().fillRect(0, 0, width, height, CallColour::ground);
    m_close->setPosition(width - Config::DOUBLE_MARGIN() - m_close->width(), Config::DOUBLE_MARGIN());
    drawCode();
}

void VideoRecognitionCodePopup::display(const QString& code)
{
    m_text = code;
    drawCode();
}

void VideoRecognitionCodePopup::drawCode()
{
    UI::replaceBitmap(*m_code,
        TextUtils::createTextFieldData({.text = m_text,
            .width = double(m_size.width()),
            .fontSize = double(Config::FINGER_SIZE()),
            .wordWrap = true,
            .textColor = codeColour,
            .isTransparent = true}));
    // Comes after the replacement, as the new bitmap's size decides the middle.
    m_code->setPosition((m_size.width() - m_code->width()) / 2, (m_size.height() - m_code->height()) / 2);
}

// VideoRecognitionScreen passes 90, the turn of the sprite that holds the popup.
void VideoRecognitionCodePopup::setTurn(double degrees) { m_close->rotationAdded = degrees; }

void VideoRecognitionCodePopup::activate() { m_close->activate(); }

void VideoRecognitionCodePopup::deactivate() { m_close->deactivate(); }

void VideoRecognitionCodePopup::onClose() { POPUP_CLOSE.invoke(); }

// Whoever holds the popup must let go of it too, as its button and signal are disposed here.
void VideoRecognitionCodePopup::destroy()
{
    m_close->dispose();
    UI::replaceBitmap(*m_code, nullptr);
    POPUP_CLOSE.dispose();
    removeFromParent();
}
