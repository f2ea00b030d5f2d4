/*
 * Puts the customer number and an add button in a strip over a scrolling list of wallets. The list
 * is filled from PayManager::accountInfo(): on activation, when a redraw finds it empty, and
 * whenever PayManager::S_ACCOUNT is heard. A tap on a row leads to the wallet's details, a hold
 * offers to copy its number, and the add button leads to the screen that creates a wallet. Row
 * signals are connected on activation and taken off on deactivation, so the two must stay paired.
 */
#include "screens/payments/PaymentsHomeScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/LinkRow.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListPayWalletItemAdvanced.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/TextField.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/payments/PayManager.h"
#include "type/Screens.h"

namespace {
constexpr int copyId = 0;
}

void PaymentsHomeScreen::createView()
{
    PaymentsTab::createView();
    m_list = make<List>("PaymentsHomeScreen");
    m_list->setMask();
    // Leaves as much room at the start of the list as drawView gives the strip in height, so the
    // first wallet is not covered by it.
    m_list->setStartVerticalSpace(Config::FINGER_SIZE());
    m_strip = make<Sprite>();
    m_add = make<IconButton>(IconId::StripPlus, Config::fingers(0.6), AppTheme::RED_MEDIUM);
    const int around = Config::fingers(0.2);
    m_add->setOverflow(around, around, around, around);
    m_add->tapCallback = bind<&PaymentsHomeScreen::createNew>(this);
    m_customer = UIFactory::createLabel(0.28, AppTheme::RED_MEDIUM);
    _view->addChild(m_list->view());
    // Added after the list, so the strip is drawn over the rows that scroll beneath it.
    _view->addChild(m_strip);
    m_strip->addChild(m_customer);
    m_strip->addChild(m_add);
    showCustomer();
    hear<PayManager::S_ACCOUNT>(bind<&PaymentsHomeScreen::showWallets>(this));
}

void PaymentsHomeScreen::drawView()
{
    if (_isDisposing)
        return;
    PaymentsTab::drawView();
    const int side = Config::FINGER_SIZE();
    m_strip->graphics().clear();
    m_strip->graphics().fillRect(0, 0, _width, side, AppTheme::WHITE);
    m_customer->setPosition(Config::DOUBLE_MARGIN(), int((side - m_customer->height()) / 2));
    // Centres the button in the square at the right end of the strip. With a width of 400, a side
    // of 80 and a button of 48 by 48 it stands at x = 400 - 80 + 16 = 336 and y = 16.
    m_add->setPosition(int(_width - side + (side - m_add->width()) / 2), int((side - m_add->height()) / 2));
    m_list->setWidthAndHeight(_width, _height);
    if (m_list->data().empty())
        showWallets();
}

void PaymentsHomeScreen::drawViewLang()
{
    // The new label may differ in height, so the text is set before drawView centres it.
    showCustomer();
    m_list->refresh();
    drawView();
}

void PaymentsHomeScreen::showCustomer()
{
    if (const auto& account = PayManager::accountInfo())
        m_customer->setText(Lang::customerNumber + ": " + QString::number(account->CUSTOMER_NUMBER));
}

void PaymentsHomeScreen::showWallets()
{
    // Without an account the list keeps the rows it has.
    if (const auto& account = PayManager::accountInfo())
        m_list->setData(account->accounts, rendererOf<ListPayWalletItemAdvanced>);
}

void PaymentsHomeScreen::showWalletDetails(const std::shared_ptr<Object>& wallet)
{
    MobileGui::changeMainScreen(Screens::PaymentsWalletDetailsScreen, std::dynamic_pointer_cast<PayRecord>(wallet));
}

void PaymentsHomeScreen::onItemHold(const std::shared_ptr<Object>& row)
{
    const auto wallet = std::dynamic_pointer_cast<PayRecord>(row);
    // The IBAN goes before the account number. A row that is not a PayRecord gives an empty text,
    // and then no menu opens.
    const QString number = wallet ? wallet->text(wallet->has("IBAN") ? "IBAN" : "ACCOUNT_NUMBER") : QString();
    if (number.isEmpty())
        return;
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = Lang::textMenu,
            .rows = {make<LinkRow>(Lang::textCopy, copyId)},
            .renderer = rendererOf<ListLink>,
            .callback =
                [number](const std::shared_ptr<LinkRow>& choice) {
                    // The number is captured by value, so the copy needs neither the row nor this
                    // screen once the menu is open.
                    if (choice && choice->id == copyId)
                        Application::copyToClipboard(number);
                },
        }));
}

void PaymentsHomeScreen::createNew()
{
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
}

void PaymentsHomeScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::activateScreen();
    showWallets();
    m_list->S_ITEM_TAP.add(bind<&PaymentsHomeScreen::showWalletDetails>(this));
    m_list->S_ITEM_HOLD.add(bind<&PaymentsHomeScreen::onItemHold>(this));
    m_list->activate();
    m_add->activate();
}

void PaymentsHomeScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::deactivateScreen();
    m_list->deactivate();
    // Names the same method and object as the add in activateScreen, which is how the connection
    // is found again.
    m_list->S_ITEM_TAP.remove(bind<&PaymentsHomeScreen::showWalletDetails>(this));
    m_list->S_ITEM_HOLD.remove(bind<&PaymentsHomeScreen::onItemHold>(this));
    m_add->deactivate();
}

void PaymentsHomeScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsTab::dispose();
    m_list->dispose();
    m_add->dispose();
}
