#pragma once

#include <QByteArray>
#include <QString>

// A small landscape whose colours follow from a text, for everybody who has no photo here.
class Picture {
public:
    static constexpr auto prefix = "picture-"; // of file uids that mean such a picture

    static QByteArray png(const QString& text);
};
