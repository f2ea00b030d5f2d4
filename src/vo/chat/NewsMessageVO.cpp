#include "vo/chat/NewsMessageVO.h"

#include "utils/Convert.h"

namespace {
// Anybody can write news, and a tap opens what they name.
QString webAddress(const QString& address)
{
    const bool isPage = address.startsWith(QLatin1String("https://"), Qt::CaseInsensitive)
        || address.startsWith(QLatin1String("http://"), Qt::CaseInsensitive);
    return isPage ? address : QString();
}
}

NewsMessageVO::NewsMessageVO(const QJsonObject& payload)
    : text(Convert::toText(payload["additionalData"]))
    , title(Convert::toText(payload["title"]))
    , image(Convert::toText(payload["img"]))
    , link(webAddress(Convert::toText(payload["url"])))
    , original(Convert::toText(payload["original"]))
    , type(image.contains("instagram") ? TYPE_INSTAGRAM : TYPE_DEFAULT)
{
}
