/*
 * Puts a label across the member's picture and the details of his ban below his name. The ban
 * comes as the popup's additionalData; if that holds something else, the label and the buttons
 * still appear. The details are made again for a new width, and the old ones are disposed first.
 */
#include "screens/dialogs/userPopup/UnbanUserPopup.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/userPopup/BanDetails.h"
#include "sys/theme/AppTheme.h"

void UnbanUserPopup::preinitialize()
{
    buttonAcceptText = Lang::textUnban;
    buttonRejectText = Lang::textCancel;
    iconClass = IconId::IconBanPopup;
}

void UnbanUserPopup::layOutCustomContent()
{
    addMark();
    // The cast gives null both for missing data and for another type.
    const auto ban = std::dynamic_pointer_cast<UserBanData>(additionalData);
    if (!ban)
        return;
    if (m_details)
        m_details->dispose();
    m_details = make<BanDetails>(ban, _width);
    m_details->setY(position);
    drawn->addChild(m_details);
    position += int(m_details->height()) + Config::DOUBLE_MARGIN();
}

// Over the middle of his picture.
void UnbanUserPopup::addMark()
{
    const auto text = make<Picture>(UI::renderText({
        .text = Lang::textBanned,
        .width = double(_width),
        .multiline = false,
        .fontSize = 0.3 * Config::FINGER_SIZE(),
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
    }));
    // avatarSize is a radius, so 2.3 of it reaches a little beyond the picture: 230 over a picture
    // 200 wide. A longer text widens the label further.
    const int width = std::max(int(2.3 * avatarSize), int(text->width()) + 2 * Config::fingers(0.15));
    const int height = int(text->height()) + 2 * Config::fingers(0.1);
    const auto mark = make<Sprite>();
    mark->graphics().fillRect(0, 0, width, height, AppTheme::GREY_DARK);
    text->setPosition(int((width - text->width()) / 2), int((height - text->height()) / 2));
    mark->addChild(text);
    // The avatar's centre lies on the lower edge of the band, so half of the label goes above
    // headerHeight. `position` is not moved, as the label takes no room in the column.
    mark->setPosition((_width - width) / 2, headerHeight - height / 2);
    // `drawn` joins the container after the avatar, which is why the label shows on top of it.
    drawn->addChild(mark);
}

void UnbanUserPopup::dispose()
{
    if (_isDisposing)
        return;
    if (m_details)
        m_details->dispose();
    UserPopup::dispose();
}
