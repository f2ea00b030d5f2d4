#pragma once

#include "Options.h"

#include <QJsonObject>

// The texts that the bank publishes: those in languages/, and what lies in the folder lang/ of its data.
class Languages {
public:
    // {"projects": {"qen": {id: version}}, "languageNames": {id: name}}
    static QJsonObject list(const Options& options);
    // One of the four parts that the app asks for; empty when there are no texts.
    static QByteArray part(const Options& options, const QString& part, const QString& language);
};
