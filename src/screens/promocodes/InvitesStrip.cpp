/*
 * Draws a centred row of avatars for invites, each with its status icon on a white disc at the
 * lower right. draw() can be repeated: it first lets go of the avatars made before.
 */
#include "screens/promocodes/InvitesStrip.h"

#include "Config.h"
#include "gui/components/CircleAvatar.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/promocodes/ReferralProgramInviteData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr int most = 5;

int gap() { return int(1.5 * Config::MARGIN()); }
int markSide() { return Config::fingers(0.4); }
int markOffset() { return Config::fingers(0.65); }
}

void InvitesStrip::draw(const std::vector<std::shared_ptr<ReferralProgramInviteData>>& invites, int width)
{
    dispose();
    removeChildren();
    const int step = Config::FINGER_SIZE() + gap();
    // With a finger of 80 and a gap of 15 a step is 95, so a width of 400 holds 4 of 7 invites.
    const int count = std::min({int(invites.size()), width / step, most});
    // The last avatar has no gap after it, so one is given back: (400 - 380 + 15) / 2 starts the
    // row at 17.
    int x = (width - count * step + gap()) / 2;
    for (int i = 0; i < count; ++i, x += step) {
        const auto avatar = make<CircleAvatar>();
        avatar->setX(x);
        addChild(avatar);
        avatar->setData(invites[size_t(i)]->user(), Config::FINGER_SIZE() / 2);
        m_avatars.push_back(avatar);
        const auto mark = make<Picture>(makeIcon(invites[size_t(i)]->statusIcon(), markSide(), markSide()));
        mark->setPosition(x + markOffset(), markOffset());
        const auto disc = make<Sprite>();
        disc->graphics().beginFill(AppTheme::WHITE);
        disc->graphics().drawCircle(mark->x() + markSide() / 2.0, mark->y() + markSide() / 2.0, markSide() / 2.0);
        // Added before the mark to lie beneath it and set it off from the avatar.
        addChild(disc);
        addChild(mark);
    }
}

double InvitesStrip::height() const { return Config::FINGER_SIZE(); }

void InvitesStrip::dispose()
{
    // The list is emptied first, so a second call finds nothing to dispose of.
    for (const auto& avatar : std::exchange(m_avatars, {}))
        avatar->dispose();
}
