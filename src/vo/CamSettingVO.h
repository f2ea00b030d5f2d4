#pragma once

#include <QString>

// How good the own picture is in a call.
struct CamSettingVO {
    const char* quality;
    int cameraWidth;
    int cameraHeight;
    int cameraFps;
    int cameraBandwidth; // 0 = as much as the quality needs
    int cameraQuality; // 0 to 100
    int cameraKeyframeInterval; // pictures

    QString toString() const
    {
        return QStringLiteral("%1: %2x%3, %4 fps, bandwidth %5, quality %6, key frame interval %7")
            .arg(QLatin1String(quality))
            .arg(cameraWidth)
            .arg(cameraHeight)
            .arg(cameraFps)
            .arg(cameraBandwidth)
            .arg(cameraQuality)
            .arg(cameraKeyframeInterval);
    }
};
