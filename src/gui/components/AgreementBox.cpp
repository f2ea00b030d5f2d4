/*
 * Draws a text into one picture as wide as the box and lets a scroll panel move it. A change of
 * the text or of the size redraws the picture, while equal values return early.
 */
#include "gui/components/AgreementBox.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb ground = 0x222533;
}

void AgreementBox::construct()
{
    Sprite::construct();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_panel->setWidthAndHeight(m_width, m_height);
    m_picture = make<Picture>();
    m_panel->addObject(m_picture);
    addChild(m_panel->view());
}

void AgreementBox::setText(const QString& text)
{
    if (text == m_text)
        return;
    m_text = text;
    render();
}

void AgreementBox::render()
{
    // An empty text replaces the picture's bitmap with none, so the former text does not stay.
    UI::replaceBitmap(*m_picture,
        m_text.isEmpty() ? nullptr
                         : TextUtils::createTextFieldData({
                             .text = m_text,
                             .width = double(m_width),
                             .align = Align::Left,
                             .fontSize = double(Config::fingers(0.28)),
                             .wordWrap = true,
                             .textColor = AppTheme::WHITE,
                             .backgroundColor = ground,
                         }));
    // The picture's height may have changed, so the panel has to take its objects' sizes anew.
    m_panel->updateObjects();
}

void AgreementBox::setSize(int width, int height, bool isHeightMaxSize)
{
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    m_panel->setWidthAndHeight(width, height);
    render();
    // This needs the height of the text just rendered: asked for 400, a text of 250 gives a panel
    // of 250, and one of 600 leaves it at 400. Only setSize fits the height, so the text should be
    // set before it.
    if (isHeightMaxSize && m_panel->itemsHeight() < height)
        m_panel->setWidthAndHeight(width, m_panel->itemsHeight());
}

int AgreementBox::getHeight() const { return m_panel->getHeight(); }

void AgreementBox::activate() { m_panel->enable(); }

void AgreementBox::deactivate() { m_panel->disable(); }

void AgreementBox::dispose()
{
    m_panel->dispose();
    UI::destroy(m_picture);
    removeFromParent();
}
