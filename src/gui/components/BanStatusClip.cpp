/*
 * Shows a ban in a strip that slides in, waits and slides out again. The signal from PaidBan leads
 * to show, which fills the strip and starts the slide; onSlidIn then starts the wait, slideOut
 * sends the strip back and onSlidOut hides it. The moving part is m_content, while the clip on the
 * outer sprite stays in place. A new ban may arrive at any point of this round and starts it
 * again.
 */
#include "gui/components/BanStatusClip.h"

#include "Config.h"
#include "data/paidBan/PaidBanReasons.h"
#include "gui/components/CircleAvatar.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/usersManager/showProfile.h"
#include "utils/TextUtils.h"
#include "utils/isolated.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr Rgb ground = 0x6E92AF;
constexpr Rgb paleText = 0xC5D3DF;
constexpr double slideTime = 0.5;
constexpr double readingTime = 3;

int stripHeight() { return Config::FINGER_SIZE(); }
int avatarRadius() { return Config::fingers(0.4); }

QString daysText(int days)
{
    // One day has its own text, 3 days take the second and 7 the third.
    const LangText text = days == 1 ? Lang::bannedForDays_1
        : days < 5                  ? Lang::bannedForDays_2_4
                                    : Lang::bannedForDays_5_7;
    return LangManager::replace(Lang::regExtValue, text, {QString::number(days)});
}

// Names in other scripts are higher than the line's own letters.
void writeLine(TextField& line, const QString& text, double width)
{
    // The width comes first, because truncate cuts the text to it; the height is read last, from
    // the text that is left.
    line.setWidth(width);
    line.setText(text);
    TextUtils::truncate(line);
    line.setHeight(line.textHeight() + 4);
}
}

void BanStatusClip::construct()
{
    Sprite::construct();
    setVisible(false);
    m_content = make<Sprite>();
    m_avatar = make<CircleAvatar>();
    m_title = UIFactory::createTextField(Config::fingers(0.28), false, false, AppTheme::WHITE);
    m_reason = UIFactory::createTextField(Config::fingers(0.24), false, false, paleText);
    const int side = Config::fingers(0.34);
    m_arrow = make<Picture>(makeIcon(IconId::IconArrowWhiteRight, side, side));
    m_arrow->setAlpha(0.5);
    const std::shared_ptr<Node> parts[] {m_avatar, m_title, m_reason, m_arrow};
    for (const auto& part : parts)
        m_content->addChild(part);
    addChild(m_content);
}

void BanStatusClip::setSize(int width)
{
    m_width = width;
    // The window lies above the origin, from -stripHeight to 0. Content at y 0 is just below it
    // and unseen; at -stripHeight it fills the window.
    setClip(QRectF(0, -stripHeight(), width, stripHeight()));
    layOut();
}

void BanStatusClip::layOut()
{
    const int height = stripHeight();
    m_content->graphics().clear();
    m_content->graphics().fillRect(0, 0, m_width, height, ground);
    m_avatar->setPosition(Config::fingers(0.23), height / 2 - avatarRadius());
    const int left = int(m_avatar->x() + 2 * avatarRadius() + 1.6 * Config::MARGIN());
    m_arrow->setPosition(int(m_width - m_arrow->width() - Config::fingers(0.2)), int((height - m_arrow->height()) / 2));
    // setSize may come before the first ban; then there is no text to place yet.
    if (!m_ban)
        return;

    // At least 1, since a strip that is narrow or has no width yet would give a negative width.
    const double room = std::max(1.0, m_arrow->x() - left - Config::MARGIN());
    const QString name = isolated(m_ban->user()->getDisplayName());
    const QString reason = PaidBanReasons::getReason(m_ban->reason);
    writeLine(*m_title, name + ' ' + daysText(m_ban->days), room);
    TextFormat pale = m_title->format();
    pale.colour = paleText;
    // The name keeps its white and the rest turns pale. With a name of 10 characters and a text of
    // 25, the pale part starts at 10; if truncation left only 8, nothing of the rest is there to
    // colour.
    if (const int end = int(m_title->text().size()); name.size() < end)
        m_title->setFormat(pale, int(name.size()), end);
    writeLine(*m_reason, reason.isEmpty() ? QString() : '"' + reason + '"', room);

    const int gap = Config::fingers(0.08);
    const double reasonHeight = reason.isEmpty() ? 0 : m_reason->height();
    // Title, gap and reason are centred as one block. In a height of 80, with a title of 30, a
    // reason of 24 and a gap of 6, the title is at 10 and the reason at 46, which leaves 10 below.
    m_title->setPosition(left, int((height - m_title->height() - reasonHeight - gap) / 2));
    m_reason->setPosition(left, m_title->y() + m_title->height() + gap);
}

void BanStatusClip::activate() { PaidBan::S_SHOW_BAN_NOTIFICATION.add(bind<&BanStatusClip::show>(this)); }

void BanStatusClip::deactivate() { PaidBan::S_SHOW_BAN_NOTIFICATION.remove(bind<&BanStatusClip::show>(this)); }

void BanStatusClip::show(const std::shared_ptr<UserBanRavloVO>& ban)
{
    if (!ban || !ban->user())
        return;
    m_ban = ban;
    // The avatar is shown without bars, although its user is banned.
    m_avatar->setData(ban->user(), avatarRadius(), {.showJail = false});
    layOut();
    setVisible(true);
    // If the strip is still open for an earlier ban, its pending end would cut short the reading
    // time of this one.
    Delayed::cancel(bind<&BanStatusClip::slideOut>(this));
    PointerManager::addTap(this, bind<&BanStatusClip::onTap>(this));
    slideTo(-stripHeight(), bind<&BanStatusClip::onSlidIn>(this));
}

void BanStatusClip::slideTo(double y, const Callback<>& onEnd)
{
    // An earlier slide may still be running, and two of them would both move the content.
    Tween::stop(m_content.get());
    Tween::to(m_content, {.time = slideTime, .y = y, .onEnd = onEnd});
}

// The wait counts from the end of the slide, so a strip from rest is seen for 0.5 + 3 + 0.5 = 4
// seconds.
void BanStatusClip::onSlidIn() { Delayed::seconds(readingTime, bind<&BanStatusClip::slideOut>(this)); }

void BanStatusClip::slideOut()
{
    // Taps end as the strip begins to leave, not when it is gone.
    PointerManager::removeTap(this, bind<&BanStatusClip::onTap>(this));
    slideTo(0, bind<&BanStatusClip::onSlidOut>(this));
}

void BanStatusClip::onSlidOut() { setVisible(false); }

void BanStatusClip::onTap()
{
    if (!m_ban || !m_ban->user() || m_ban->user()->getDisplayName().isEmpty())
        return;
    if (m_ban->user()->uid() == Auth::uid())
        m_openSettings();
    else
        showProfile(m_ban->user());
}

void BanStatusClip::dispose()
{
    deactivate();
    // The delay and the slide call back into this object, so both must end before it goes.
    Delayed::cancel(bind<&BanStatusClip::slideOut>(this));
    Tween::stop(m_content.get());
    PointerManager::removeTap(this, bind<&BanStatusClip::onTap>(this));
    m_avatar->dispose();
    m_ban = nullptr;
    removeFromParent();
}
