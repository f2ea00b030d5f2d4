#pragma once

#include <QString>

// Sees to it that the plain pixels of pictures, which are large beside what was sent, don't fill the phone. What goes
// is fetched again when it is shown.
class PixelRecords {
public:
    static void onWritten(qint64 bytes);
    static void onRead(const QString& path);
};
