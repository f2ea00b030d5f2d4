/*
 * Builds a piece of news from a message's payload, dropping a link that is no web address.
 */
#include "vo/chat/NewsMessageVO.h"

#include "utils/Convert.h"
#include "utils/Urls.h"

namespace {
// Anybody can write news, and a tap opens what they name.
QString webAddress(const QString& address) { return Urls::isWeb(address) ? address : QString(); }
}

// The type is worked out from the image, so that field must stay declared before it: members are
// initialised in order of declaration.
NewsMessageVO::NewsMessageVO(const QJsonObject& payload)
    : text(Convert::toText(payload["additionalData"]))
    , title(Convert::toText(payload["title"]))
    , image(Convert::toText(payload["img"]))
    , link(webAddress(Convert::toText(payload["url"])))
    , original(Convert::toText(payload["original"]))
    , type(image.contains("instagram") ? TYPE_INSTAGRAM : TYPE_DEFAULT)
{
}
