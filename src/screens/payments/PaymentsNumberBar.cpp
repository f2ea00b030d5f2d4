/*
 * Draws the title bar with a red strip below it, in which the text from setNumber() is rendered to
 * a picture and centred by the next drawView().
 */
#include "screens/payments/PaymentsNumberBar.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

namespace {
int numberHeight() { return Config::fingers(0.65); }
}

int PaymentsNumberBar::fullHeight() { return trueHeight() + numberHeight(); }

void PaymentsNumberBar::drawView(int width)
{
    PaymentsTitleBar::drawView(width);
    graphics().clear();
    graphics().fillRect(0, trueHeight(), width, numberHeight(), AppTheme::RED_MEDIUM);
    // The picture is made at the first draw and stays null until then; later draws only replace
    // its bitmap.
    if (!m_number) {
        m_number = make<Picture>();
        addChild(m_number);
    }
    UI::replaceBitmap(*m_number, UI::renderTopBarTitle(m_text, width - 2 * Config::DOUBLE_MARGIN()));
    m_number->setPosition(
        int((width - m_number->width()) / 2), int(trueHeight() + (numberHeight() - m_number->height()) / 2));
    title()->setX(int((width - title()->width()) / 2));
}

void PaymentsNumberBar::dispose()
{
    UI::destroy(m_number);
    PaymentsTitleBar::dispose();
}
