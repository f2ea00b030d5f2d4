/*
 * Adds a link for a forgotten password below the field of InputAlertDialog. The button is made
 * once in createView(), while recreateFooter() gives it a new bitmap and place for the current
 * width. A tap on it answers 3 and goes past the password field.
 */
#include "screens/dialogs/ScreenPayPassDialog.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "langs/Lang.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
int linkSize() { return Config::fingers(0.33); } // of its text, and of the margin around it that takes taps
}

void ScreenPayPassDialog::createView()
{
    InputAlertDialog::createView();
    input->setParams(Lang::enterPassword, QString::fromLatin1(Input::MODE_PASSWORD));
    m_forgotten = make<BitmapButton>();
    m_forgotten->setStandartButtonParams();
    // Makes the small text easier to hit: with a finger of 100 the text size is 33, and 33 more on
    // each side take taps.
    m_forgotten->setOverflow(linkSize(), linkSize(), linkSize(), linkSize());
    m_forgotten->scrollAlong();
    m_forgotten->tapCallback = bind<&ScreenPayPassDialog::onForgotten>(this);
}

void ScreenPayPassDialog::recreateFooter(double y)
{
    // The field must have its width by now, because the link is rendered for that width and
    // centred on it: a link of 160 below a field of 400 starts at 120.
    m_forgotten->setBitmapData(TextUtils::createTextFieldData({
                                   .text = Lang::forgotPassword,
                                   .width = double(input->width()),
                                   .fontSize = double(linkSize()),
                                   .textColor = AppTheme::RED_MEDIUM,
                                   .isTransparent = true,
                               }),
        true);
    m_forgotten->setPosition(int((input->width() - m_forgotten->width()) / 2), int(y + Config::DOUBLE_MARGIN()));
    content->addObject(m_forgotten);
}

void ScreenPayPassDialog::activateScreen()
{
    InputAlertDialog::activateScreen();
    if (_isActivated)
        m_forgotten->activate();
}

void ScreenPayPassDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    InputAlertDialog::deactivateScreen();
    m_forgotten->deactivate();
}

void ScreenPayPassDialog::dispose()
{
    if (_isDisposed)
        return;
    InputAlertDialog::dispose();
    m_forgotten->dispose();
}
