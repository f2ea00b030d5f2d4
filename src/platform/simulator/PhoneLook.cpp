/*
 * Sizes and paints the phone's own views by the density and width in Device::facts(), read anew at
 * each call.
 */
#include "platform/simulator/PhoneLook.h"

#include "platform/Device.h"
#include "platform/Sprite.h"
#include "platform/TextField.h"

namespace {
// The width alone decides: at 1125 pixels both rooms below are kept free, at other widths they are
// 0.
bool hasHomeButton() { return Device::facts().screenWidth != 1125; }
}

// A density of 326 gives 2 pixels to a point, so text of 17 points gets the size 34.
double PhoneLook::point() { return Device::facts().density / 163; }

int PhoneLook::cameraRoom() { return hasHomeButton() ? 0 : 132; }
int PhoneLook::homeMarkRoom() { return hasHomeButton() ? 0 : 102; }

std::shared_ptr<TextField> PhoneLook::makeText(const QString& text, Rgb colour)
{
    const auto field = make<TextField>();
    field->setFormat({.size = 17 * point(), .colour = colour});
    field->setAutoSize(AutoSize::Left);
    field->setText(text);
    return field;
}

void PhoneLook::paintGround(Sprite& sprite, double width, double height)
{
    sprite.graphics().clear();
    sprite.graphics().fillRect(0, 0, width, 1, edge);
    sprite.graphics().fillRect(0, 1, width, height - 1, ground);
}
