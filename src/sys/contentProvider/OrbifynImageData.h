#pragma once

#include "sys/contentProvider/IImageData.h"

#include <QJsonObject>

// One of a user's pictures in the trading community.
class OrbifynImageData : public IImageData {
public:
    explicit OrbifynImageData(const QJsonObject& data);

    QString getURL() const override;
    QString getDescription() const override { return text; }

    int userId = 0;
    QString text {};
    QString main {};
    QString galleryId {};
    QString created {};
    QString imageId {};
};
