/*
 * Puts icons and names side by side in one line, starting from nothing at each draw. A running x
 * moves on by the width of each part and a margin, so what is left out leaves no gap.
 */
#include "screens/userProfile/ProfileStatus.h"

#include "Config.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/OnlineStatus.h"
#include "utils/TextUtils.h"
#include "vo/users/UserVO.h"

namespace {
int lineHeight() { return Config::fingers(0.25); }

std::shared_ptr<Picture> drawName(const QString& text)
{
    return make<Picture>(TextUtils::createTextFieldData({
        .text = text,
        .width = Stage::current()->width() - 2 * Config::FINGER_SIZE(),
        .fontSize = double(lineHeight()),
        .textColor = AppTheme::RED_MEDIUM,
    }));
}

// The uid alone when the display name is already the login; otherwise the login with the uid on a
// second line.
QString nameForAdmin(const UserVO& user)
{
    return user.getDisplayName() == user.login() ? user.uid() : user.login() + '\n' + user.uid();
}
}

void ProfileStatus::draw(const UserVO& user, const std::shared_ptr<OnlineStatus>& presence, bool isForAdmin)
{
    removeChildren();
    double x = 0;
    const auto add = [&](const std::shared_ptr<Picture>& part) {
        // Centres the part in the line, but never above its top: with a line of 20, a part 12 high
        // goes to 4 and one 30 high to 0.
        part->setPosition(x, std::max(0, int((lineHeight() - part->height()) / 2)));
        addChild(part);
        x += part->width() + Config::MARGIN();
    };
    const auto addIcon = [&](IconId icon) { add(make<Picture>(makeIcon(icon, 2 * lineHeight(), lineHeight()))); };
    if (presence && presence->online) {
        // Each kind of device has its own count, so several icons may stand together.
        if (presence->desk > 0)
            addIcon(IconId::DesktopOnlineButton);
        if (presence->web > 0)
            addIcon(IconId::IconOnlineStatusWeb);
        if (presence->mob > 0)
            addIcon(IconId::MobileOnlineButton);
    }
    if (user.orbifynID() != 0) {
        addIcon(IconId::CommunityLogo);
        add(drawName(user.login()));
    } else if (isForAdmin) {
        add(drawName(nameForAdmin(user)));
    }
}
