/*
 * Reads a video's state from JSON through its base class, then corrects what the message's sender
 * may decide.
 */
#include "vo/chat/VideoMessageVO.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/Urls.h"

VideoMessageVO::VideoMessageVO(const QString& thumbUID, const QJsonObject& data, bool isOwn)
    : SentVideo(SentVideo::fromJson(data))
    , title(Convert::toText(data["title"]))
{
    this->thumbUID = thumbUID;
    // This has to come after the base class has read the JSON, as it removes a path that came with
    // it.
    if (!isOwn)
        localResource = QString();
}

QString VideoMessageVO::getSize() const { return TextUtils::toReadbleFileSize(size); }

QString VideoMessageVO::getVideo() const { return Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), thumbUID); }
