/*
 * Shows the text of the terms in a scrolling panel above two buttons and tells the owner through
 * onAccept or onBack which was pressed. The owner sets both callbacks, calls draw() to lay it out,
 * then activate(). drawText() rebuilds the text when the width has changed.
 */
#include "screens/promocodes/ReferralTerms.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/promocodes/BottomButtons.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb textColour = MainColors::DARK_BLUE;
int margin() { return 2 * Config::MARGIN(); }
int textSize() { return Config::fingers(0.28); }
}

void ReferralTerms::construct()
{
    Sprite::construct();
    m_panel = make<ScrollPanel>();
    m_text = make<Sprite>();
    m_panel->addObject(m_text);
    m_buttons = make<BottomButtons>(Lang::textBack, Lang::textAccept);
    // Looks the callback up at the tap rather than here, because the owner sets it after making
    // the object.
    m_buttons->onLeft = bound(this, [this] { onBack(); });
    m_buttons->onRight = bound(this, [this] { onAccept(); });
    addChild(m_panel->view());
    addChild(m_buttons);
}

void ReferralTerms::drawText(int width)
{
    if (width == m_textWidth)
        return;
    m_textWidth = width;
    // Disposed of while the pieces are still children, through which they are reached. The cast
    // holds because drawText() adds nothing but Pictures.
    for (const auto& piece : m_text->children())
        UI::disposeBMD(std::static_pointer_cast<Picture>(piece)->bitmap());
    m_text->removeChildren();
    double y = Config::MARGIN();
    for (const auto& bitmap : TextUtils::createTextFieldImage({
             .text = Lang::referralProgramAgreement,
           .width = double(width),
           .align = Align::Left,
           .fontSize = double(textSize()),
           .wordWrap = true,
           .textColor = textColour,
           .isHtml = true,
         })) {
        const auto piece = make<Picture>(bitmap);
        piece->setPosition(margin(), y);
        m_text->addChild(piece);
        y += piece->height();
    }
}

void ReferralTerms::draw(int width, int top, int height)
{
    drawText(width - 2 * margin());
    m_buttons->draw(width, height);
    m_panel->view()->setY(top);
    // The panel ends a margin above the buttons, so they are placed first: with them at 880, a top
    // of 100 and a margin of 10 it is 770 high.
    m_panel->setWidthAndHeight(width, int(m_buttons->y()) - top - Config::MARGIN());
}

void ReferralTerms::activate()
{
    m_panel->enable();
    m_buttons->activate();
}

void ReferralTerms::deactivate()
{
    m_panel->disable();
    m_buttons->deactivate();
}

void ReferralTerms::dispose()
{
    m_buttons->dispose();
    m_panel->dispose();
    removeFromParent();
}
