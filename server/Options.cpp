#include "Options.h"

void Options::take(const QJsonObject& settings)
{
    base62 = settings["BASE62"].toString(base62);
    relayKey = settings["RELAY_KEY"].toVariant().toString().isEmpty() ? relayKey
                                                                      : settings["RELAY_KEY"].toVariant().toString();
    notebookUID = settings["NOTEBOOK_USER_UID"].toString(notebookUID);
}
