/*
 * Shows a ban as a title in the red band with a BanDetails below it. initScreen() takes the ban
 * out of the screen data and sets the band's height, both of which layOut() relies on. For a new
 * width the title and the details are made afresh.
 */
#include "screens/dialogs/userPopup/BanInfoPopup.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/userPopup/BanDetails.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "utils/fittingSize.h"

void BanInfoPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    RedBandPopup::initScreen(data);
    const auto shown = dataAs<RecordDialogData>();
    m_ban = shown ? std::dynamic_pointer_cast<UserBanData>(shown->record) : nullptr;
    // Missing data, an empty record and a record of another type all end here as null, so layOut()
    // can use m_ban unchecked.
    if (!m_ban)
        throw ApplicationError(ApplicationError::BAN_INFO_POPUP_WRONG_DATA);
    headerHeight = Config::FINGER_SIZE();
}

void BanInfoPopup::layOut()
{
    addTitle();
    // The base has already dropped the old `drawn` from the screen, but the details in it still
    // have to be disposed before the pointer is replaced.
    if (m_details)
        m_details->dispose();
    m_details = make<BanDetails>(m_ban, _width);
    m_details->setY(position);
    drawn->addChild(m_details);
    position += int(m_details->height()) + 3 * Config::MARGIN();
}

void BanInfoPopup::addTitle()
{
    // Three paddings: left of the title, between it and the close button, and right of the button.
    // With a width of 400, a padding of 20 and a button of 40 the title gets 300, from 20 to 320,
    // and the button starts at 340.
    const double room = _width - 3 * padding - closeButton->width();
    const auto title = make<Picture>(TextUtils::createTextFieldData({
        .text = Lang::banDetails,
        .width = room,
        .multiline = false,
        .fontSize = fittingSize(Lang::banDetails, 0.34 * Config::FINGER_SIZE(), room),
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
        .truncate = true,
    }));
    title->setPosition(int(padding + (room - title->width()) / 2), int((headerHeight - title->height()) / 2));
    drawn->addChild(title);
}

void BanInfoPopup::dispose()
{
    if (_isDisposing)
        return;
    if (m_details)
        m_details->dispose();
    RedBandPopup::dispose();
}
