/*
 * Reads one picture's fields from JSON and builds its URL from the image id alone, set between the
 * configured base and a fixed ending.
 */
#include "sys/contentProvider/OrbifynImageData.h"

#include "Config.h"
#include "utils/Convert.h"

OrbifynImageData::OrbifynImageData(const QJsonObject& data)
    : userId(Convert::toInt32(data["user_id"]))
    , text(Convert::toText(data["text"]))
    , main(Convert::toText(data["main"]))
    , galleryId(Convert::toText(data["gallery_id"]))
    , created(Convert::toText(data["created"]))
    , imageId(Convert::toText(data["image_id"]))
{
}

QString OrbifynImageData::getURL() const
{
    return Config::URL_IMAGE() + imageId + QStringLiteral("/1000-800_6/image.jpg");
}
