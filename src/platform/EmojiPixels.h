#pragma once

#include "platform/Pixels.h"

// The coloured picture of an emoji, side x side, from the machine's emoji font.
std::shared_ptr<Pixels> emojiPixels(char32_t code, int side);
