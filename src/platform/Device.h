#pragma once

#include <QSize>
#include <QString>
#include <QStringList>

// What the phone says of itself. The simulator and the tests write it, before anything reads it.
class Device {
public:
    struct Facts {
        QString manufacturer = QStringLiteral("Linux"); // names the operating system, from a fixed list of texts
        bool isPhone = false; // no desktop
        double density = 96; // dots per inch
        int screenWidth = 0;
        bool debugBuild = false;
        QStringList languages {}; // preferred first, with region: "de-AT"
        QString userAgent {};
        QString capabilities {};
        QString uniqueId {}; // phones only, and not all of them tell
        QString storageFolder {}; // holds app/, keys/, cache/, documents/, gallery/
        QString picturesFolder {}; // of a desktop's user; empty = the documents
    };
    static Facts& facts();

    // Folders within the storage folder, made when first asked for.
    static QString appFolder(); // private; wiped at logout
    static QString keysFolder();
    static QString cacheFolder();
    static QString documentsFolder();
    static QString galleryFolder();
};
