/*
 * Turns a platform's name, with an optional size, density and scale, into the device that the app
 * believes it runs on. take() fills the gaps from the table of phones, writes the result into
 * Device::facts(), and then starts the played phone's native side and its permissions. The other
 * methods fit the device onto a real screen, leaving room for a title.
 */
#include "platform/simulator/Pose.h"

#include "platform/Device.h"
#include "platform/simulator/ApplePhone.h"
#include "platform/simulator/PhoneMedia.h"
#include "platform/simulator/PhoneSide.h"

#include <QStringList>
#include <algorithm>

namespace {
struct Phone {
    const char* platform;
    const char* manufacturer;
    double density;
    QSize size;
};

// The desktop must stay first: take() falls back on this row and tells phones from it by its
// address.
constexpr Phone phones[] = {
    {"desktop", "Linux", 96, {480, 854}},
    {"android", "Android", 320, {720, 1280}},
    {"ios", "iOS", 326, {750, 1334}},
};

constexpr int titleHeight = 40;

// The app knows few sizes. Up to each scale of the screen, the density whose size comes close.
constexpr struct {
    double scale;
    double density;
} densities[] = {{1.1, 96}, {1.3, 225}, {1.6, 320}, {2.1, 360}, {2.6, 420}};
constexpr double highestDensity = 560;

double densityFor(double scale)
{
    // The first row that is large enough wins, so the rows must rise in scale. 1.25 gives 225, and
    // anything above 2.6 the highest density.
    for (const auto& row : densities)
        if (scale <= row.scale)
            return row.density;
    return highestDensity;
}

const Phone* phoneFor(const QString& platform)
{
    const auto found = std::find_if(std::begin(phones), std::end(phones),
        [&platform](const Phone& phone) { return platform == QLatin1String(phone.platform); });
    return found == std::end(phones) ? nullptr : found;
}
}

bool Pose::isKnown(const QString& platform) { return phoneFor(platform); }

QSize Pose::parseSize(const QString& text)
{
    const QStringList sides = text.split(QLatin1Char('x'));
    if (sides.size() != 2)
        return {};
    // Text that is no number becomes 0, and a side of 0 or less makes the size empty: "750x1334"
    // is accepted, "750x" and "0x10" are not.
    const QSize size(sides[0].toInt(), sides[1].toInt());
    return size.isEmpty() ? QSize() : size;
}

// With 800 lines and a scale of 1, a height of 854 is cut to 760.
int Pose::heightWithin(int lines) const { return std::min(size.height(), lines - qRound(titleHeight * scale)); }

double Pose::zoomWithin(QSize screen) const
{
    // The longer side is measured against both directions, so the device still fits when turned on
    // its side. 750 x 1334 on a screen of 1920 x 1080 gives 1040 / 1334, about 0.78; it is never
    // enlarged.
    const double longer = std::max(size.width(), size.height());
    return std::min({1.0, (screen.height() - titleHeight) / longer, screen.width() / longer});
}

void Pose::take()
{
    const Phone* phone = phoneFor(platform);
    if (!phone)
        phone = phones;
    // Only a plain desktop keeps its scale. This has to come before the density and the size,
    // which are both worked out from it.
    if (phone != phones || density > 0 || !size.isEmpty())
        scale = 1;
    // A desktop at scale 1.5 gets the density 320 and the size 720 x 1281.
    if (density <= 0)
        density = scale == 1 ? phone->density : densityFor(scale);
    if (size.isEmpty())
        size = phone->size * scale;
    Device::Facts& facts = Device::facts();
    facts.manufacturer = QString::fromLatin1(phone->manufacturer);
    facts.isPhone = phone != phones;
    facts.density = density;
    facts.screenWidth = size.width();
    facts.userAgent = QStringLiteral("Mozilla/5.0 (%1)").arg(facts.manufacturer);
    // For the ios row this reads OS=iOS&R=750x1334&DP=326.
    facts.capabilities = QStringLiteral("OS=%1&R=%2x%3&DP=%4")
                             .arg(facts.manufacturer)
                             .arg(size.width())
                             .arg(size.height())
                             .arg(qRound(density));
    ApplePhone::hasFingerprintReader = hasFingerprintReader;
    PhoneSide::take(platform);
    PhoneMedia::take(platform);
}
