#pragma once

#include "platform/media/MediaDevices.h"

// A sound file that is read piece by piece.
class SoundFile {
public:
    virtual ~SoundFile() = default;
    virtual QByteArray next() = 0; // empty at the end
};

// What needs libraries of some size. They lie in a module of their own, which is loaded with the first sound, picture
// or call; the module shares no code with the app but these interfaces.
class MediaLibrary {
public:
    // Null when the module is missing. Not for the app's thread: it takes a while.
    static MediaLibrary* load();

    virtual ~MediaLibrary() = default;
    virtual MediaDevices& devices() = 0;
    // MP3, AAC or WAV; null when there is no sound in it.
    virtual std::unique_ptr<SoundFile> open(const QByteArray& file, const SoundFormat& format) = 0;
};
