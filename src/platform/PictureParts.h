#pragma once

#include <QByteArray>

// How the file of a picture is made up, told without decoding it.
class PictureParts {
public:
    // Without texts, profiles and whatever else lies packed in a PNG, and may be a thousand times larger than it.
    static QByteArray pictureAlone(const QByteArray& png);
    // Each one costs as much as the whole picture.
    static int scans(const QByteArray& jpeg);
};
