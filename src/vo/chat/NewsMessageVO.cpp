#include "vo/chat/NewsMessageVO.h"

#include "utils/Convert.h"

NewsMessageVO::NewsMessageVO(const QJsonObject& payload)
    : text(Convert::toText(payload["additionalData"]))
    , title(Convert::toText(payload["title"]))
    , image(Convert::toText(payload["img"]))
    , link(Convert::toText(payload["url"]))
    , original(Convert::toText(payload["original"]))
    , type(image.contains("instagram") ? TYPE_INSTAGRAM : TYPE_DEFAULT)
{
}
