#pragma once

#include "platform/Callback.h"

#include <QString>

// The phone's own camera and gallery, and a desktop's files. Each shows itself above the app until the user has chosen
// a picture.
class PicturePicker {
public:
    enum Source {
        Camera,
        Gallery,
        Files,
    };

    static bool isSupported(Source source);
    static bool isAllowed(Source source); // the user lets the app use it
    // Then isAllowed() knows more. The text says why the user could not be asked; "" = he was.
    static void askPermission(Source source, const Answer<QString>& answer);

    struct Picked {
        QString path {}; // "" = the user changed his mind
        bool failed = false;
    };
    static void pick(Source source, const Answer<Picked>& answer);

    // The gallery takes notice of a picture that the app has written.
    static void index(const QString& path);

    // For the phone, or who plays it.
    struct Phone {
        std::function<bool(Source)> isSupported {}; // null = there is nothing to pick from
        std::function<bool(Source)> isAllowed {};
        std::function<void(Source, const Answer<QString>&)> askPermission {};
        std::function<void(Source, const Answer<Picked>&)> pick {};
        std::function<void(const QString&)> index {};
    };
    static void provide(const Phone& phone);
};
