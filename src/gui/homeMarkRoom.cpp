/*
 * Gives the bottom offset from Config, or 0 while a keyboard takes up height.
 */
#include "gui/homeMarkRoom.h"

#include "Config.h"
#include "sys/softKeyboard/Keyboard.h"

int homeMarkRoom() { return Keyboard::height() > 0 ? 0 : Config::APPLE_BOTTOM_OFFSET(); }
