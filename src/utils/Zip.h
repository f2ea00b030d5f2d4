#pragma once

#include <QByteArray>

#include <optional>

// The zlib format, which does not say how large the content is.
class Zip {
public:
    static QByteArray pack(const QByteArray& bytes);
    // Nothing for damaged or cut bytes.
    static std::optional<QByteArray> unpack(const QByteArray& packed);
};
