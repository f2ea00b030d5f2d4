/*
 * Looks for the media module in two places and asks its entry function for the library object.
 */
#include "platform/media/MediaLibrary.h"

#include <QCoreApplication>
#include <QLibrary>

#include <array>

namespace {
MediaLibrary* findLibrary()
{
    // Beside the program, or beside the folder of the tests.
    const QString folder = QCoreApplication::applicationDirPath();
    for (const char* place : {"/", "/../"}) {
        QLibrary module(folder + QLatin1String(place) + QStringLiteral("libmedia"));
        if (const auto library = reinterpret_cast<MediaLibrary* (*)()>(module.resolve("mediaLibrary")))
            return library();
    }
    return nullptr;
}
}

MediaLibrary* MediaLibrary::load()
{
    // The search runs once, even when two threads come together; a failure is kept as well, so
    // later calls get null at once.
    static MediaLibrary* const library = findLibrary();
    return library;
}
