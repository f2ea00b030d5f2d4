#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// Whole files, at once: for small ones, and for work in the background.
//
//     Background::run(path, [path] { return Files::read(path); }, [](const std::optional<QByteArray>& bytes)
//     { ... });
class Files {
public:
    // Nothing = no such file, or unreadable.
    static std::optional<QByteArray> read(const QString& path);
    // Replaces the file as a whole or not at all, whatever happens meanwhile; makes its folder. Nobody else
    // but the user can read it.
    static bool write(const QString& path, const QByteArray& bytes);
    // A folder goes with all that is in it; what links point to stays. True when nothing is left.
    static bool remove(const QString& path);
};
