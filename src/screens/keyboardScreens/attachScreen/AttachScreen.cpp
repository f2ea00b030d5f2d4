/*
 * Decides which buttons the open chat gets. Two flags, set by initScreen() and again by
 * initButtons(), hold what the chat allows, and createButtons() turns them into a list. Camera and
 * gallery are in it in any case.
 */
#include "screens/keyboardScreens/attachScreen/AttachScreen.h"

#include "Config.h"
#include "data/screenAction/customActions/AddInvoiceAction.h"
#include "data/screenAction/customActions/CreatePuzzleAction.h"
#include "data/screenAction/customActions/OpenGalleryAction.h"
#include "data/screenAction/customActions/SendMoneyAction.h"
#include "langs/Lang.h"
#include "screens/actions/OpenCameraAction.h"
#include "screens/actions/OpenGiftsAction.h"
#include "screens/keyboardScreens/attachScreen/labelledButton.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/payments/PayConfig.h"
#include "type/ChatRoomType.h"
#include "vo/ChatVO.h"
#include "vo/screen/AttachScreenData.h"

namespace {
constexpr int excludedCode = 1; // of phone numbers

bool canSellPictures()
{
    const auto chat = ChatManager::getCurrentChat();
    return chat && chat->type() != ChatRoomType::CHANNEL && chat->type() != ChatRoomType::GROUP;
}

// With the company setting, membership alone decides and the country code isn't looked at. Any
// other setting lets everybody pay, except that the one against code 1 shuts out accounts with
// that code.
bool canPay()
{
    const QString shownTo = PayConfig::SHOW_BUTTON_IN_CHAT;
    if (shownTo == PayConfig::SHOWING_TYPE_COMPANY)
        return Auth::companyID() == Config::BANK_COMPANY_ID();
    return shownTo != PayConfig::SHOWING_TYPE_EXCEPT_CODE_1 || Auth::countryCode() != excludedCode;
}
}

void AttachScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    const auto own = std::dynamic_pointer_cast<AttachScreenData>(data);
    // No data, or data of another type, counts as leave to show the pay buttons.
    m_showsPayButtons = !own || own->showPayButtons;
    m_sellsPictures = canSellPictures();
    // Comes last, because createButtons() reads both flags and the base class may ask for the
    // buttons from here on.
    ActionPanel::initScreen(data);
}

void AttachScreen::initButtons(bool showPayButtons)
{
    const bool hadPayButtons = std::exchange(m_showsPayButtons, showPayButtons);
    const bool soldPictures = std::exchange(m_sellsPictures, canSellPictures());
    // Both flags are already renewed here, so the rebuild sees the new state. Without a change the
    // buttons stay as they are.
    if (hadPayButtons != m_showsPayButtons || soldPictures != m_sellsPictures)
        rebuildButtons();
}

ActionPanel::Buttons AttachScreen::createButtons() const
{
    Buttons buttons {
        labelledButton<OpenCameraAction>(Lang::textCamera),
        labelledButton<OpenGalleryAction>(Lang::photoGallery),
    };
    if (m_sellsPictures)
        buttons.push_back(labelledButton<CreatePuzzleAction>(Lang::textPuzzle));
    if (m_showsPayButtons && canPay()) {
        buttons.push_back(labelledButton<SendMoneyAction>(Lang::sendMoney));
        buttons.push_back(labelledButton<AddInvoiceAction>(Lang::sendInvoice));
        buttons.push_back(labelledButton<OpenGiftsAction>(Lang::sendGift));
    }
    return buttons;
}
