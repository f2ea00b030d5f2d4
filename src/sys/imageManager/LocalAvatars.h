#pragma once

#include "sys/imageManager/ImageBitmapData.h"

// The two built-in avatars that stand where a picture's address does.
class LocalAvatars {
public:
    static inline const QString QUESTIONS = QStringLiteral("###questions");
    static inline const QString SECRET = QStringLiteral("###secret");

    static bool isLocal(const QString& url);
    // A shared asset; null for any other address. A size of -1 is 0.56 finger sizes; the secret one has a size of its
    // own.
    static std::shared_ptr<ImageBitmapData> getAvatar(const QString& url, int size = -1);
};
