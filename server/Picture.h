#pragma once

#include <QByteArray>
#include <QString>

// A small landscape whose colours follow from a text, for everybody who has no photo here.
class Picture {
public:
    static constexpr auto prefix = "picture-"; // of file uids that mean such a picture

    static QByteArray png(const QString& text, int width = 240, int height = 240);
    static QByteArray cat(); // the icon of a group of stickers
};
