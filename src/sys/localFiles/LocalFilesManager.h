#pragma once

#include "sys/assets/IconId.h"
#include "sys/localFiles/LoadFileData.h"
#include "sys/signals/Signal.h"

// The files of chats on this device: each lies in a folder of its own, under the name that its message gives.
class LocalFilesManager {
public:
    static void loadFile(const QString& fileId, const QString& fileName);
    static void cancelLoadFile(const QString& fileId);
    // Size and progress first, then the end.
    static inline constinit Signal<LoadFileData> S_FILE_LOAD_STATUS {"LocalFilesManager.S_FILE_LOAD_STATUS"};

    static QString getFileStatus(const QString& fileId, const QString& fileName);
    static bool isFileWithNameExist(const QString& fileId, const QString& fileName);
    static QString getFileByName(const QString& fileId, const QString& fileName); // a file URL; null without the file

    static QString getFileType(const QString& fileName); // "pdf"
    static IconId getFileIconClassByName(const QString& fileName);

    static QString storeDirectory();
};
