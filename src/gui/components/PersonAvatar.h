#pragma once

#include "Config.h"
#include "platform/Sprite.h"
#include "sys/assets/IconId.h"
#include "vo/users/UserVO.h"

class ImageBitmapData;

// The round picture of a person as rows and screens show it: his own, else the first letter of his name, else an
// empty face. Over it lie his marks of the question service and, on the rim, whether he is online.
//
//     add(PersonAvatar::draw({
//         .picture = item.getLoadedImage("avatarURL"), .name = user->getDisplayName(), .marksOf = user}));
class PersonAvatar {
public:
    struct Look {
        double radius = Config::fingers(0.46);
        std::shared_ptr<ImageBitmapData> picture {}; // may be null or freed
        QString name {}; // gives the letter and its ground
        IconId icon = IconId::None; // instead of picture and letter: a support desk, somebody incognito
        IconId emptyFace = IconId::EmptyAvatar; // without any of them; None: nothing
        double letterSize = 0.4 * Config::FINGER_SIZE();
        std::shared_ptr<UserVO> marksOf {};
        QString presenceOf {}; // his uid; he is watched from now on
        double dotAngle = 32; // degrees below the horizontal
        double dotRadius = 0; // 0 = 0.22 of the avatar's
    };
    // 2 * radius square, from its own origin.
    static std::shared_ptr<Sprite> draw(const Look& look);
    // The marks alone, to lie over an avatar of the radius: toad or crown, stars, bars.
    static std::shared_ptr<Sprite> marks(const UserVO& user, double radius);
};
