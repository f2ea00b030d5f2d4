#pragma once

#include <QString>
#include <QStringList>

// Build constants, settings of the deployment, and the sizes that everything on the screen is a multiple of.
class Config {
public:
    // Endpoints
    static QString URL_PHP_CORE_SERVER();
    static QString URL_PHP_CORE_SERVER_FILE();
    static QString URL_PHP_LOG_SERVER();
    static QString URL_PHP_STAT_SERVER();
    static QString URL_VI_STAT();
    static QString URL_WS_HOST();
    static QString URL_MEDIA();
    static QString URL_MEDIA_VI();
    static QString URL_IMAGE();
    static QString URL_ORBIFYN_PROFILE();
    static QString WEB_HOST();
    static QString GRAPH_HOST(); // holds the pictures of who came by a social network

    // Keys and accounts of the deployment
    static QString BASE62();
    static QString RELAY_KEY();
    static QString STAT_PASS_PHRASE();
    static QString LOGIN_PASS_PHRASE();
    static QString PUSH_SENDER_ID();
    static QString BANK_COMPANY_ID();
    static QString TIPS_PHONE();
    static QString NOTEBOOK_USER_UID();
    static QString SERVICE_INFO_USER_UID();
    static QString BOT_USER_UID();
    static QString UNKNOWN_USER_UID(); // stands in statistics for who is not signed in
    static QStringList ADMIN_UIDS();
    static bool isAdmin(const QString& uid);
    static QString SMS_BRAND(); // how a login message spells the maker
    static QString URL_TERMS();

    // Support entry points
    static constexpr int EP_MAIN = 30;
    static constexpr int EP_PAYMENTS = 113;
    static constexpr int EP_VI_DEF = 133;
    static constexpr int EP_VI_EUR = 135;
    static constexpr int EP_VI_PAY = 136;
    static constexpr int EP_RAVLO = 138;

    static constexpr int CAT_GENERAL = 2;
    static constexpr int CAT_DATING = 5;

    static constexpr int MAX_UPLOAD_THUMB_SIZE = 230;
    static constexpr int MAX_UPLOAD_IMAGE_SIZE = 1200;
    static constexpr int USER_AVATAR_SIZE_MAX = 1280;
    static constexpr int CHAT_AVATAR_SIZE_MAX = 200;
    static constexpr int BITMAP_SIZE_MAX = 3000;
    static constexpr int CHUNK_SIZE = 280000;
    static constexpr const char* BOUNDS = ".&70o}.?F";
    static constexpr const char* BOUNDS_INVOICE = "#07INVOICE";
    static constexpr const char* VERSION = "3.1.55";
    static constexpr int VERSION_SQL = 1;
    static constexpr const char* PLATFORM_TYPE = "2";
    static constexpr quint32 CHAT_INPUT_BOTTOM_PADDING_COLOR = 0xFFFFFF;

    static QString defaultFontName; // readable and writable at run time
    static bool webRTCAvaliable;
    static constexpr bool isTest() { return false; }

    // Exactly one of them is true.
    static bool PLATFORM_ANDROID();
    static bool PLATFORM_APPLE();
    static bool PLATFORM_WINDOWS();

    // Screen metrics in pixels, computed at the first read
    static int FINGER_SIZE();
    static int fingers(double count); // whole pixels, cut off
    static int FINGER_SIZE_DOT_25();
    static int FINGER_SIZE_DOT_35();
    static int FINGER_SIZE_DOT_5();
    static int FINGER_SIZE_DOT_75();
    static int FINGER_SIZE_DOUBLE();
    static int MARGIN();
    static int DOUBLE_MARGIN();
    static int DIALOG_MARGIN();
    static int SMALL_AVATAR_SIZE();
    static int TOP_BAR_HEIGHT();
    static int TOP_BAR_FONT_SIZE();
    static int TOP_BAR_DIALOG_FONT_SIZE();
    static int APPLE_TOP_OFFSET();
    static int APPLE_BOTTOM_OFFSET();

    // Reads the device anew: for tests that pose as several phones.
    static void reset();
};
