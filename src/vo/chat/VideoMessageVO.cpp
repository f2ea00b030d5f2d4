#include "vo/chat/VideoMessageVO.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/Urls.h"

VideoMessageVO::VideoMessageVO(const QString& thumbUID, const QJsonObject& data, bool isOwn)
    : thumbUID(thumbUID)
    , title(Convert::toText(data["title"]))
    , size(Convert::toUint32(data["size"]))
    , duration(data.contains("duration") ? Convert::toNumber(data["duration"]) : 0)
    , percent(Convert::toInt32(data["percent"]))
    , encodeProgress(Convert::toUint32(data["encodeProgress"]))
    , thumbWidth(Convert::toInt32(data["thumbWidth"]))
    , thumbHeight(Convert::toInt32(data["thumbHeight"]))
    , loaded(Convert::textIsTrue(data["loaded"]))
    , rejected(Convert::textIsTrue(data["rejected"]))
    , error(Convert::textIsTrue(data["error"]))
{
    if (isOwn)
        localResource = Convert::asText(data["localResource"]);
}

QString VideoMessageVO::getSize() const { return TextUtils::toReadbleFileSize(size); }

QString VideoMessageVO::getVideo() const { return Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), thumbUID); }
