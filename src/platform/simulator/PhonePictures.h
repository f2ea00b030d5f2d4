#pragma once

#include "platform/PicturePicker.h"

// The camera and the gallery of the played phone, and what its user lets the app do with them. Whatever the camera
// looks at, it sees a picture of the gallery.
class PhonePictures {
public:
    // A new phone, whose user has not been asked yet.
    static void take(const QString& platform);

    enum Access { NotAsked = 0, Refused = 2, Allowed = 3 }; // as an iPhone counts
    static Access access(PicturePicker::Source source);
    // The user is asked once.
    static void ask(PicturePicker::Source source, const Answer<Access>& answer);

    // The path; "" = cancelled.
    static void choose(PicturePicker::Source source, bool includeVideo, const Answer<QString>& answer);
    static void browse();
};
