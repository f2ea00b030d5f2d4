/*
 * Turns the two marker addresses into icons of the app and answers null for others.
 */
#include "sys/imageManager/LocalAvatars.h"

#include "Config.h"
#include "sys/assets/makeIcon.h"

bool LocalAvatars::isLocal(const QString& url) { return url == QUESTIONS || url == SECRET; }

std::shared_ptr<ImageBitmapData> LocalAvatars::getAvatar(const QString& url, int size)
{
    if (url == QUESTIONS) {
        // The fraction is dropped: with a finger size of 99, 55.44 becomes 55.
        const int side = size == -1 ? int(0.56 * Config::FINGER_SIZE()) : size;
        return makeIcon(IconId::RavloAvatar, side, side);
    }
    if (url == SECRET)
        return makeIcon(IconId::IncognitoAvatar, Config::FINGER_SIZE(), Config::FINGER_SIZE());
    return nullptr;
}
