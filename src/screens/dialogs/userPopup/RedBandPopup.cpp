/*
 * Draws a popup whose content is laid out once per width and is then just scaled and moved.
 * drawView() makes a new `drawn`, sets `position` below the band and lets the subclass's layOut()
 * advance it; the final `position` is the height of the popup. Changes of height alone, as from a
 * keyboard, affect the scale and the place. Closing goes through the virtual close(), so a
 * subclass can redirect it.
 */
#include "screens/dialogs/userPopup/RedBandPopup.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

void RedBandPopup::createView()
{
    BaseScreen::createView();
    padding = Config::DOUBLE_MARGIN();
    container = make<Sprite>();
    _view->addChild(container);
    initCloseButton();
}

void RedBandPopup::initCloseButton()
{
    closeButton = make<IconButton>(getCloseButtonIcon(), Config::fingers(0.4), AppTheme::WHITE);
    closeButton->setOverflow(padding, padding, padding, padding);
    closeButton->tapCallback = bind<&RedBandPopup::onCloseButtonClick>(this);
    container->addChild(closeButton);
}

void RedBandPopup::addText(const QString& text, double size, Rgb colour)
{
    const auto line = make<Picture>(TextUtils::createTextFieldData({
        .text = text,
        .width = double(_width - 2 * padding),
        .fontSize = size,
        .wordWrap = true,
        .textColor = colour,
        .isTransparent = true,
    }));
    line->setPosition(int((_width - line->width()) / 2), position);
    drawn->addChild(line);
    position += int(line->height());
}

void RedBandPopup::drawView()
{
    if (_isDisposed)
        return;
    // m_contentWidth starts at 0, so the first drawing at a real width builds the content. Later
    // calls at the same width skip this and keep the controls as they are.
    if (m_contentWidth != _width) {
        m_contentWidth = _width;
        if (drawn)
            drawn->removeFromParent();
        drawn = make<Sprite>();
        container->addChild(drawn);
        position = headerHeight + Config::DOUBLE_MARGIN();
        layOut();
        closeButton->setPosition(_width - padding - closeButton->width(), padding);
        // `drawn` was added after the button and would otherwise lie over it.
        closeButton->toTop();
        // The background comes last, as its height is the `position` that layOut() has reached.
        updateBack();
    }
    // On a phone that lies it is smaller. A keyboard may cover its end.
    const double scale = std::min(1.0, double(_height + Keyboard::height()) / std::max(1, position));
    // The scale counts the keyboard's height as room: content 800 high with 300 left above a
    // keyboard of 300 gets 600 / 800 = 0.75. At a width of 400 it is then moved 50 to the right to
    // stay centred.
    container->setScale(scale);
    container->setPosition(int(_width * (1 - scale) / 2), topOf(scale));
}

// A phone that lies leaves little room above the keyboard: the field that is typed into moves there.
int RedBandPopup::topOf(double scale) const
{
    const int centred = std::max(0, int((_height - position * scale) / 2));
    std::shared_ptr<Node> field = Keyboard::isOpen() ? Stage::current()->focus() : nullptr;
    // Climbs from the focused node to the direct child of `container` that holds it, since y()
    // counts from the parent. A focus outside this popup ends as null and leaves the popup
    // centred.
    while (field && field->parent() != container)
        field = field->parent();
    if (!field)
        return centred;
    const int end = int((field->y() + field->height()) * scale) + padding;
    // With 400 of height, a scale of 1 and a padding of 20, a field from 300 to 400 ends at 420,
    // so the popup moves to -20. A field too high for the room is held with its top at the
    // screen's top instead, and the popup is not moved below its centred place.
    return std::min(centred, std::max(_height - end, -int(field->y() * scale)));
}

void RedBandPopup::updateBack()
{
    Graphics& ground = container->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, position, AppTheme::WHITE);
    ground.fillRect(0, 0, _width, headerHeight, AppTheme::RED_MEDIUM);
}

void RedBandPopup::close() { DialogManager::closeDialog(); }

void RedBandPopup::activateScreen()
{
    BaseScreen::activateScreen();
    if (_isActivated)
        closeButton->activate();
}

void RedBandPopup::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    closeButton->deactivate();
}

void RedBandPopup::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    closeButton->dispose();
}
