/*
 * Stacks the reason, the moderator and the time of a ban below one another, with m_position as the
 * running cursor that height() reports. The whole layout is made in construct(), so the owner can
 * read height() straight after make(). The reason and the moderator are left out when there is
 * nothing to show, while the time is given in one of three forms. The width is fixed at
 * construction, so another width needs a new object, and the old one has to be disposed.
 */
#include "screens/dialogs/userPopup/BanDetails.h"

#include "Config.h"
#include "gui/components/CircleAvatar.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "vo/ChatVO.h"

#include <QDateTime>

namespace {
int padding() { return Config::DOUBLE_MARGIN(); }
int avatarRadius() { return Config::fingers(0.28); }
double titleSize() { return 0.26 * Config::FINGER_SIZE(); }
double bodySize() { return 0.36 * Config::FINGER_SIZE(); }

std::shared_ptr<Picture> text(const QString& text, double width, double size, Rgb colour, bool isHtml = false)
{
    return make<Picture>(TextUtils::createTextFieldData({
        .text = text,
        .width = width,
        .align = Align::Left,
        .fontSize = size,
        .wordWrap = true,
        .textColor = colour,
        .isTransparent = true,
        .isHtml = isHtml,
    }));
}
}

void BanDetails::construct()
{
    Sprite::construct();
    addReason();
    addModerator();
    addTime();
}

int BanDetails::addText(const QString& value, double size, Rgb colour, bool isHtml)
{
    const auto line = text(value, m_width - 2 * padding(), size, colour, isHtml);
    line->setPosition(padding(), m_position);
    addChild(line);
    m_position += int(line->height());
    return int(line->height());
}

// The line runs from edge to edge, without padding, and is at least one pixel thick. It does not
// move m_position, so callers add the space below it.
void BanDetails::addLine()
{
    graphics().fillRect(0, m_position, m_width, std::max(1, Config::fingers(0.02)), AppTheme::GREY_SEMI_LIGHT);
}

void BanDetails::addReason()
{
    if (m_ban->reason.isEmpty())
        return;
    addText(Lang::textReason, titleSize(), AppTheme::GREY_MEDIUM);
    m_position += Config::MARGIN() / 2;
    addText(m_ban->reason, bodySize(), AppTheme::GREY_DARK);
    m_position += Config::DOUBLE_MARGIN();
    addLine();
    m_position += Config::MARGIN();
}

void BanDetails::addModerator()
{
    const auto chat = ChatManager::getCurrentChat();
    // The ban names its moderator by an id that is looked up among the users of the open chat.
    // Without a chat or such a user the whole block is dropped.
    const auto moderator = chat ? chat->getUser(m_ban->moderator) : nullptr;
    if (!moderator)
        return;
    m_position += Config::MARGIN();
    addText(Lang::whoBanned, titleSize(), AppTheme::GREY_MEDIUM);
    m_position += Config::MARGIN();

    const int diameter = 2 * avatarRadius();
    // The name begins right of the avatar. With a padding of 20, a diameter of 40 and a margin of
    // 10, left is 20 + 40 + 6 = 66, and a width of 400 leaves 314 for the name.
    const int left = padding() + diameter + int(0.6 * Config::MARGIN());
    const bool isSecret = moderator->secretMode();
    m_avatar = make<CircleAvatar>();
    m_avatar->setPosition(padding(), m_position);
    if (isSecret || !moderator->avatarURL().isEmpty())
        m_avatar->setData(moderator->userVO(), avatarRadius(), {.secret = isSecret, .showJail = false});
    addChild(m_avatar);
    const auto name = text(isSecret ? QString(Lang::textIncognito) : moderator->name(), m_width - left - padding(),
        bodySize(), AppTheme::RED_MEDIUM);
    // A low name is centred on the avatar: 20 high beside 40 starts 10 down. A wrapped name higher
    // than the avatar starts level with its top.
    name->setPosition(left, m_position + std::max(0, int((diameter - name->height()) / 2)));
    addChild(name);
    m_position += std::max(diameter, int(name->height())) + Config::DOUBLE_MARGIN();
    addLine();
    m_position += Config::DOUBLE_MARGIN();
}

void BanDetails::addTime()
{
    // An end of 0 means a ban without end, and NaN an end that is not known, for which the
    // duration stands alone. NaN has to be caught before the conversion to qint64 below, which is
    // undefined for it.
    if (m_ban->banEndTime == 0) {
        addText(Lang::textPermanent, bodySize(), AppTheme::GREY_DARK);
        return;
    }
    const QString duration = "<font color='#3e4756'>" + m_ban->getDurationText() + "</font>";
    if (std::isnan(m_ban->banEndTime)) {
        addText(duration, bodySize(), AppTheme::GREY_DARK, true);
        return;
    }
    const QDateTime end = QDateTime::fromSecsSinceEpoch(qint64(m_ban->banEndTime));
    // arg() fills in the size on the literal alone, before the translated text is joined on, so a
    // percent sign in that text stays as it is. The date is in the device's local time.
    addText(duration + QStringLiteral("<font color='#93a2ae' size='%1'> ").arg(int(titleSize())) + Lang::textUntil + ' '
            + end.toString("HH:mm dd.MM.yyyy") + "</font>",
        bodySize(), AppTheme::GREY_DARK, true);
}

void BanDetails::dispose()
{
    // There is no avatar when addModerator() returned early.
    if (m_avatar)
        m_avatar->dispose();
}
