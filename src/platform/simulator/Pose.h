#pragma once

#include <QSize>
#include <QString>

// Which phone is played: sets what the device says of itself, and the phone's own code behind it.
struct Pose {
    QString platform = QStringLiteral("desktop"); // "android", "ios" or "desktop"
    double density = 0; // dots per inch; 0 = usual for the platform
    QSize size {}; // pixels; empty = usual for the platform
    bool hasFingerprintReader = true; // an iPhone
    double scale = 1; // of a desktop's screen; what is given above is taken as it is

    static bool isKnown(const QString& platform);
    // "720x1280"; empty when the text is no size.
    static QSize parseSize(const QString& text);
    // On a screen with so many lines that are free for windows; the window's title needs some of them.
    int heightWithin(int lines) const;
    // How much smaller all of it is shown, so that it fits there upright and lying on its side.
    double zoomWithin(QSize screen) const;
    // Fills in what is usual, writes Device::facts() and provides the phone's code.
    void take();
};
