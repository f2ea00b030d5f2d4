/*
 * Draws a dialog's title bar: the title as a bitmap, a close button at the right and a line
 * beneath. init() stores the title and the callback, draw() builds the parts for a width, and
 * activate() shows the button. Since draw() makes the button, activating before the first draw
 * does nothing.
 */
#include "screens/dialogs/newDialogs/TopBarDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
constexpr int lineHeight = 2;
constexpr int gutter = 2; // of the title's bitmap
}

void TopBarDialog::init(const QString& title, const Callback<>& onClose)
{
    m_title = title;
    m_onClose = onClose;
}

void TopBarDialog::draw(int width)
{
    // The same width needs no new bitmap. m_width starts at -1, so the first draw with a real
    // width passes.
    if (m_isDisposed || width == m_width)
        return;
    m_width = width;
    if (!m_titleBitmap) {
        m_titleBitmap = make<Picture>(nullptr, true);
        m_titleBitmap->setPosition(-gutter, Config::DIALOG_MARGIN());
        addChild(m_titleBitmap);
    }
    UI::replaceBitmap(*m_titleBitmap, UI::renderTopBarDialogTitle(m_title, width - Config::FINGER_SIZE()));
    const double titleHeight = m_titleBitmap->height();
    m_trueHeight = int(titleHeight + 2 * Config::DIALOG_MARGIN());

    if (!m_closeButton)
        createCloseButton(int(titleHeight));
    // Centred on the height without the line, which is added below. Adding 0.5 before floor()
    // rounds to the nearest: 20.5 becomes 21.
    m_closeButton->setPosition(width - titleHeight, std::floor((m_trueHeight - m_closeButton->height()) * 0.5 + 0.5));

    graphics().clear();
    graphics().fillRect(0, m_trueHeight, width, lineHeight, AppTheme::GREY_MEDIUM);
    m_trueHeight += lineHeight;
}

void TopBarDialog::createCloseButton(int side)
{
    // The side and two margins make up a finger: with a finger of 50 and a side of 30 the margin
    // is 10.
    const int margin = int((Config::FINGER_SIZE() - side) * 0.5);
    m_closeButton = make<IconButton>(IconId::CloseButtonIcon, side);
    m_closeButton->setOverflow(Config::DIALOG_MARGIN(), margin, margin, Config::DIALOG_MARGIN());
    m_closeButton->tapCallback = bind<&TopBarDialog::onCloseTap>(this);
    // Stays hidden until activate() shows it.
    m_closeButton->hide();
    addChild(m_closeButton);
}

void TopBarDialog::activate()
{
    if (m_isDisposed || !m_closeButton)
        return;
    m_closeButton->show(0.3);
    m_closeButton->activate();
}

void TopBarDialog::deactivate()
{
    if (!m_isDisposed && m_closeButton)
        m_closeButton->deactivate();
}

void TopBarDialog::dispose()
{
    if (m_isDisposed)
        return;
    m_isDisposed = true;
    m_onClose = nullptr;
    UI::destroy(m_titleBitmap);
    if (m_closeButton)
        m_closeButton->dispose();
}
