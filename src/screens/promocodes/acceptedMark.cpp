/*
 * Builds a sprite of an icon with a text below it, both centred in the given width, and hands it
 * over for the caller to place and add. The text wraps within that width and is drawn on the given
 * ground colour.
 */
#include "screens/promocodes/acceptedMark.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"

std::shared_ptr<Sprite> drawAcceptedMark(IconId tick, Rgb textColour, Rgb ground, int width)
{
    const auto mark = make<Sprite>();
    const auto icon = make<Picture>(makeIcon(tick, Config::FINGER_SIZE(), Config::FINGER_SIZE()));
    const auto text = make<Picture>(TextUtils::createTextFieldData({
        .text = Lang::referralCodeAccepted,
        .width = double(width),
        .fontSize = double(Config::fingers(0.35)),
        .wordWrap = true,
        .textColor = textColour,
        .backgroundColor = ground,
    }));
    // An icon of 80 in a width of 300 stands at 110.
    icon->setX(int((width - icon->width()) / 2));
    text->setPosition(int((width - text->width()) / 2), icon->height() + Config::DOUBLE_MARGIN());
    mark->addChild(icon);
    mark->addChild(text);
    return mark;
}
