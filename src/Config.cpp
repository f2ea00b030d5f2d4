/*
 * Answers questions about the deployment and about the screen. Deployment values are asked from
 * Settings at each call, under the name of the method and mostly with a built-in value beside it.
 * Screen values all derive from one Metrics, which is worked out from the facts of the device at
 * the first read and then kept until reset. The platform and the finger size come from there, and
 * the margins, bars and font sizes are fractions of that finger size.
 */
#include "Config.h"

#include "platform/Device.h"
#include "platform/Settings.h"

#include <cmath>
#include <optional>

QString Config::defaultFontName = QStringLiteral("Tahoma");
bool Config::webRTCAvaliable = true;

namespace {
constexpr const char* base62 = "y52F4ZBOw6UrRMSaPWiCh9lzqGuVL1e8xkdocEtJ3vjXDAHgfKmnNI0TspYbQ7";

// One step of the table: the finger size in pixels for densities under below that no earlier row
// has taken.
struct Density {
    double below;
    int fingerSize;
};
// The rows must stay in ascending order of below, since fingerSizeFor takes the first that fits.
// The comparison is strict: density 299 gives 95, but 300 already gives 110. From 650 on,
// largestFingerSize applies.
constexpr Density densities[] = {
    {140, 70},
    {200, 60},
    {250, 80},
    {300, 95},
    {350, 110},
    {400, 130},
    {450, 170},
    {500, 160},
    {550, 197},
    {600, 215},
    {650, 230},
};
constexpr int largestFingerSize = 245;

enum class Platform { Android, Apple, Windows };

struct Metrics {
    Platform platform = Platform::Windows;
    int fingerSize = 0;
    int topOffset = 0;
    int bottomOffset = 0;
};

// Whatever names neither android nor ios counts as Windows, an empty text too. Android is looked
// for first and wins if both occur.
Platform platformOf(const QString& manufacturer)
{
    const QString name = manufacturer.toLower();
    if (name.contains(QLatin1String("android")))
        return Platform::Android;
    return name.contains(QLatin1String("ios")) ? Platform::Apple : Platform::Windows;
}

int fingerSizeFor(double density)
{
    for (const Density& row : densities)
        if (density < row.below)
            return row.fingerSize;
    return largestFingerSize;
}

// The object is never deleted, so it can still be read while other statics are destroyed at exit.
std::optional<Metrics>& kept()
{
    static auto* metrics = new std::optional<Metrics>;
    return *metrics;
}

// The reference points into the kept value, so it must not be held across a reset.
const Metrics& metrics()
{
    if (!kept()) {
        const Device::Facts& device = Device::facts();
        Metrics now {.platform = platformOf(device.manufacturer), .fingerSize = fingerSizeFor(device.density)};
        if (now.platform == Platform::Apple) {
            const bool hasNotch = device.screenWidth == 1125;
            // Width is checked before density: a width of 1125 gives 132 whatever the density,
            // then density 401 gives 76, and other Apple devices get 45. Elsewhere both offsets
            // stay 0.
            now.topOffset = hasNotch ? 132 : device.density == 401 ? 76 : 45;
            now.bottomOffset = hasNotch ? 102 : 0;
        }
        kept() = now;
    }
    return *kept();
}

// Halves go up: with a finger size of 95, half a finger is 47.5 and becomes 48.
int rounded(double fingers) { return int(std::floor(metrics().fingerSize * fingers + 0.5)); }
}

QString Config::URL_PHP_CORE_SERVER() { return Settings::text("URL_PHP_CORE_SERVER", "https://localhost:8443/"); }
QString Config::URL_PHP_CORE_SERVER_FILE()
{
    return Settings::text("URL_PHP_CORE_SERVER_FILE", "https://localhost:8443/");
}
QString Config::URL_PHP_LOG_SERVER() { return Settings::text("URL_PHP_LOG_SERVER", "https://localhost:8443/mvx/"); }
QString Config::URL_PHP_STAT_SERVER() { return Settings::text("URL_PHP_STAT_SERVER", "https://localhost:8443/save"); }
QString Config::URL_VI_STAT() { return Settings::text("URL_VI_STAT", "https://localhost:8443/vidid"); }
QString Config::URL_WS_HOST() { return Settings::text("URL_WS_HOST", "wss://localhost:8443"); }
QString Config::URL_MEDIA() { return Settings::text("URL_MEDIA", "rtmp://localhost/callapp"); }
QString Config::URL_MEDIA_VI() { return Settings::text("URL_MEDIA_VI", "rtmp://localhost/recognition"); }
QString Config::URL_IMAGE() { return Settings::text("URL_IMAGE", "https://localhost:8443/imageserver/img/"); }
QString Config::URL_ORBIFYN_PROFILE()
{
    return Settings::text("URL_ORBIFYN_PROFILE", "https://localhost:8443/orbifyn/profile/?nickname=");
}
QString Config::WEB_HOST() { return Settings::text("WEB_HOST", "https://localhost:8443/"); }
QString Config::GRAPH_HOST() { return Settings::text("GRAPH_HOST", "graph.facebook.com"); }

QString Config::BASE62() { return Settings::text("BASE62", base62); }
QString Config::RELAY_KEY() { return Settings::text("RELAY_KEY", "417"); }
QString Config::STAT_PASS_PHRASE() { return Settings::text("STAT_PASS_PHRASE", "Pem7xuro Hiqa2lod Zet4uvin Kowm9abe"); }
QString Config::LOGIN_PASS_PHRASE() { return Settings::text("LOGIN_PASS_PHRASE", "login"); }
QString Config::PUSH_SENDER_ID() { return Settings::text("PUSH_SENDER_ID"); }
QString Config::BANK_COMPANY_ID() { return Settings::text("BANK_COMPANY_ID"); }
QString Config::TIPS_PHONE() { return Settings::text("TIPS_PHONE"); }
QString Config::NOTEBOOK_USER_UID() { return Settings::text("NOTEBOOK_USER_UID", "u0001"); }
QString Config::SERVICE_INFO_USER_UID() { return Settings::text("SERVICE_INFO_USER_UID", "u0002"); }
QString Config::BOT_USER_UID() { return Settings::text("BOT_USER_UID", "u0003"); }
QString Config::UNKNOWN_USER_UID() { return Settings::text("UNKNOWN_USER_UID", "u0000"); }
// The text is split at commas without trimming, so the uids must be written without spaces around
// them. Empty parts are skipped, and an empty setting gives an empty list.
QStringList Config::ADMIN_UIDS() { return Settings::text("ADMIN_UIDS").split(QLatin1Char(','), Qt::SkipEmptyParts); }
// An empty uid is never an admin, whatever the setting holds.
bool Config::isAdmin(const QString& uid) { return !uid.isEmpty() && ADMIN_UIDS().contains(uid); }
QString Config::SMS_BRAND() { return Settings::text("SMS_BRAND", "Morvane"); }
QString Config::URL_TERMS() { return Settings::text("URL_TERMS", "https://localhost:8443/terms/"); }

bool Config::PLATFORM_ANDROID() { return metrics().platform == Platform::Android; }
bool Config::PLATFORM_APPLE() { return metrics().platform == Platform::Apple; }
bool Config::PLATFORM_WINDOWS() { return metrics().platform == Platform::Windows; }

int Config::FINGER_SIZE() { return metrics().fingerSize; }
// Cuts off where the named sizes round: with a finger size of 95, fingers(0.25) is 23 but
// FINGER_SIZE_DOT_25 is 24.
int Config::fingers(double count) { return int(count * metrics().fingerSize); }
int Config::FINGER_SIZE_DOT_25() { return rounded(0.25); }
int Config::FINGER_SIZE_DOT_35() { return rounded(0.35); }
int Config::FINGER_SIZE_DOT_5() { return rounded(0.5); }
int Config::FINGER_SIZE_DOT_75() { return rounded(0.75); }
int Config::FINGER_SIZE_DOUBLE() { return rounded(2); }
int Config::MARGIN() { return int(metrics().fingerSize * 0.15); }
// Doubles the margin after it was cut, so that two single margins fill it exactly: a finger size
// of 110 gives 16 and 32, not 33.
int Config::DOUBLE_MARGIN() { return MARGIN() * 2; }
int Config::DIALOG_MARGIN() { return rounded(0.4); }
int Config::SMALL_AVATAR_SIZE() { return rounded(0.8); }
int Config::TOP_BAR_HEIGHT() { return rounded(0.85); }
int Config::TOP_BAR_FONT_SIZE() { return rounded(0.4); }
int Config::TOP_BAR_DIALOG_FONT_SIZE() { return rounded(0.27); }
int Config::APPLE_TOP_OFFSET() { return metrics().topOffset; }
int Config::APPLE_BOTTOM_OFFSET() { return metrics().bottomOffset; }

// Only empties the kept value; the next read of a metric asks the device again.
void Config::reset() { kept().reset(); }
