/*
 * Checks that GlobalSettings takes up a switch saved in the Store, and that reset() turns it back
 * to true both in memory and in the Store.
 */
#include "support/StageTest.h"

#include "sys/settings/GlobalSettings.h"
#include "sys/store/Store.h"

class GlobalSettingsTest : public StageTest {};

TEST_F(GlobalSettingsTest, remembersASwitchUntilTheNextUser)
{
    Store::save(GlobalSettings::SETTING_USE_CALL_SOUND, false);
    GlobalSettings::initSettings();
    EXPECT_TRUE(untilTrue([] { return !GlobalSettings::soundOnCalls(); }));
    EXPECT_TRUE(GlobalSettings::soundOnMessages()) << "never saved";

    GlobalSettings::reset();
    EXPECT_TRUE(GlobalSettings::soundOnCalls());
    // Starts as false, so only a true that was really loaded ends the wait below.
    bool stored = false;
    Store::load(
        GlobalSettings::SETTING_USE_CALL_SOUND, [&stored](const QJsonValue& value) { stored = value.toBool(); });
    EXPECT_TRUE(untilTrue([&stored] { return stored; }));
}
