#pragma once

#include "platform/Colour.h"
#include "platform/Sprite.h"

enum class IconId;

// A tick, and below it the news that a friend's code has been accepted; in the middle of the width.
std::shared_ptr<Sprite> drawAcceptedMark(IconId tick, Rgb textColour, Rgb ground, int width);
