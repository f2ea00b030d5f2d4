/*
 * Keeps both sound switches in memory, where the getters read them, and writes each change to the
 * Store. initSettings() loads the stored values through callbacks, and until these run the getters
 * answer true. Every change, loaded or set, goes through apply().
 */
#include "sys/settings/GlobalSettings.h"

#include "sys/echo/echo.h"
#include "sys/sound/SoundController.h"
#include "sys/store/Store.h"

namespace {
bool onMessages = true;
bool onCalls = true;

void apply(bool& value, bool on)
{
    // The value goes in first, because the next line reads onCalls, which may be the very switch
    // that value refers to.
    value = on;
    SoundController::setSoundOnCalls(onCalls);
}

void load(const char* key, bool& value)
{
    Store::load(QLatin1String(key), [&value](const QJsonValue& stored, bool error, const QString& name) {
        // After an error the switch keeps the value it had.
        if (error)
            echo("GlobalSettings", name, "Error", true);
        else
            apply(value, stored.toBool());
    });
}

void set(const char* key, bool& value, bool on)
{
    apply(value, on);
    Store::save(QLatin1String(key), on);
}
}

void GlobalSettings::initSettings()
{
    load(SETTING_USE_MESSAGE_SOUND, onMessages);
    load(SETTING_USE_CALL_SOUND, onCalls);
}

bool GlobalSettings::soundOnMessages() { return onMessages; }

void GlobalSettings::setSoundOnMessages(bool on) { set(SETTING_USE_MESSAGE_SOUND, onMessages, on); }

bool GlobalSettings::soundOnCalls() { return onCalls; }

void GlobalSettings::setSoundOnCalls(bool on) { set(SETTING_USE_CALL_SOUND, onCalls, on); }

void GlobalSettings::reset()
{
    setSoundOnMessages(true);
    setSoundOnCalls(true);
}
