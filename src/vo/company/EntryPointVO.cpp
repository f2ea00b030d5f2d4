/*
 * Reads an entry point from JSON, where several keys are shorter than the fields' names, and
 * builds the address of its picture.
 */
#include "vo/company/EntryPointVO.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "utils/Convert.h"
#include "utils/Urls.h"

// Only the exact word "visible" shows it; a missing or different value leaves it hidden.
EntryPointVO::EntryPointVO(const QJsonObject& data)
    : id(Convert::toInt32(data["ep"]))
    , title(Convert::toText(data["full"]))
    , shortName(Convert::toText(data["short"]))
    , message(Convert::toText(data["msg"]))
    , avatar(Convert::toText(data["ava"]))
    , description(Convert::toText(data["description"]))
    , visibility(data["visibility"] == "visible")
    , status(Convert::toInt32(data["status"]))
    , vi(Convert::toInt32(data["vi"]))
{
}

QString EntryPointVO::avatarURL() const
{
    if (avatar.isEmpty())
        return {};
    return Urls::file(Config::URL_PHP_CORE_SERVER_FILE(), Auth::key(), avatar) + "&type=image";
}
