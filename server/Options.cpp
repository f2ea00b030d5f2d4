#include "Options.h"

void Options::take(const QJsonObject& settings)
{
    base62 = settings["BASE62"].toString(base62);
    relayKey = settings["RELAY_KEY"].toString(relayKey);
    notebookUID = settings["NOTEBOOK_USER_UID"].toString(notebookUID);
}
