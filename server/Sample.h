#pragma once

#include <QByteArray>
#include <QString>

// Files that nobody uploaded: drawn or composed when they are asked for.
class Sample {
public:
    // "640x480" gives a picture, sealed with the key; "voice" a sound; all else a document.
    static QByteArray of(const QString& kind, const QString& name, bool thumb, const QByteArray& key);
};
