/*
 * Answers from the platform alone: true on Windows, false elsewhere.
 */
#include "sys/settings/DeviceManager.h"

#include "Config.h"

bool DeviceManager::supportsEnhancedMicrophone() { return Config::PLATFORM_WINDOWS(); }
