/*
 * Adds a button for a new card to the payment picker, in the room that footerHeight() reserves
 * below the list. Its tap goes through the same doCallBack() as that of a row, as a PayRecord
 * whose type is ADD_NEW_CARD.
 */
#include "screens/dialogs/ScreenPayMyCardDialog.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "langs/Lang.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/card/renderCardButton.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"

// One finger for the button and a margin above and below it.
int ScreenPayMyCardDialog::footerHeight() const { return Config::FINGER_SIZE() + 2 * Config::DOUBLE_MARGIN(); }

void ScreenPayMyCardDialog::createView()
{
    ScreenPayDialog::createView();
    m_addNewCard = make<BitmapButton>();
    m_addNewCard->setStandartButtonParams();
    m_addNewCard->tapCallback = bind<&ScreenPayMyCardDialog::onAddNewCard>(this);
    _view->addChild(m_addNewCard);
}

void ScreenPayMyCardDialog::drawView()
{
    // Sets topBox->y(), which is read below. As the panel is centred, _height less its top is its
    // lower edge: on a screen of 1000 with the top at 300 that is 700, and a button of 100 with a
    // margin of 20 goes to 580.
    ScreenPayDialog::drawView();
    const int margin = Config::DOUBLE_MARGIN();
    m_addNewCard->setBitmapData(renderCardButton(Lang::BTN_ADD_NEW_CARD, _width - 2 * margin), true);
    // The panel stands in the middle.
    m_addNewCard->setPosition(margin, _height - topBox->y() - margin - Config::FINGER_SIZE());
}

void ScreenPayMyCardDialog::onAddNewCard()
{
    DialogManager::closeDialog();
    doCallBack(make<PayRecord>(QJsonObject {{"type", PayPicker::ADD_NEW_CARD}}));
}

void ScreenPayMyCardDialog::activateScreen()
{
    ScreenPayDialog::activateScreen();
    if (!_isDisposed)
        m_addNewCard->activate();
}

void ScreenPayMyCardDialog::deactivateScreen()
{
    ScreenPayDialog::deactivateScreen();
    m_addNewCard->deactivate();
}

void ScreenPayMyCardDialog::dispose()
{
    if (_isDisposed)
        return;
    ScreenPayDialog::dispose();
    m_addNewCard->dispose();
}
