/*
 * Draws the faces of the call buttons into new bitmaps. Wide faces get a coloured front with a
 * darker edge below, round ones a see-through black disc, and both finish by laying a white icon
 * in the middle.
 */
#include "screens/call/callFaces.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Sprite.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double colouredPart = 0.93; // of the height; the rest is the edge

void drawInMiddle(ImageBitmapData& face, IconId icon, int side, double width, double height)
{
    // The icon is centred by its own drawn size, which need not fill the square asked for. The
    // offsets are cut to whole pixels.
    const auto picture = makeIcon(icon, side, side, AppTheme::WHITE);
    face.draw(*picture,
        {.matrix = Matrix::translation(int((width - picture->width()) / 2), int((height - picture->height()) / 2))});
}
}

std::shared_ptr<ImageBitmapData> drawWideFace(const WideFace& look)
{
    // A face 100 high gets 93 of colour and 7 of edge. The icon is measured and centred on the 93,
    // so at an iconPart of 0.7 it is asked for at 65.
    const double coloured = look.size.height() * colouredPart;
    const auto face = UI::renderButton({.width = double(look.size.width()),
        .height = double(look.size.height()),
        .fillColor = look.colour,
        .sideColor = look.edge,
        .borderRadius = double(Config::FINGER_SIZE_DOT_75()),
        .sideHeight = look.size.height() - coloured});
    drawInMiddle(*face, look.icon, int(coloured * look.iconPart), look.size.width(), coloured);
    return face;
}

std::shared_ptr<ImageBitmapData> drawHangUpFace(QSize size)
{
    return drawWideFace({.icon = IconId::IconEndCall,
        .size = size,
        .colour = CallColour::hangUp,
        .edge = CallColour::hangUpEdge,
        .iconPart = 0.7});
}

std::shared_ptr<ImageBitmapData> drawRoundFace(IconId icon, int side, double darkness)
{
    const auto disc = make<Sprite>();
    disc->graphics().beginFill(0x000000, darkness);
    disc->graphics().drawCircle(side / 2.0, side / 2.0, side / 2.0);
    // The bitmap is as wide as the disc, so the circle touches all four sides.
    auto face = make<ImageBitmapData>("CallFaces.round", side, side);
    face->draw(*disc, {.quality = Quality::High});
    drawInMiddle(*face, icon, int(side * 0.55), side, side);
    return face;
}
