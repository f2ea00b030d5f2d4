/*
 * Maps each entry of the image menu to its localized wording.
 */
#include "data/screenAction/customActions/ImageContextMenuTexts.h"

#include "langs/Lang.h"

QString ImageContextMenuTexts::getText(ImageContextMenuType type)
{
    switch (type) {
    case ImageContextMenuType::SAVE:
        return Lang::saveImage;
    case ImageContextMenuType::FORWARD:
        return Lang::textForward;
    case ImageContextMenuType::OPEN:
        return Lang::openInGallery;
    case ImageContextMenuType::OPEN_ORBIFYN_PROFILE:
        return Lang::openProfile;
    case ImageContextMenuType::REMOVE_MESSAGE:
        return Lang::textRemove;
    }
    // Reached only by a value outside the enum, such as one cast from a number. Without a default
    // case, compilers can warn of an entry left out above.
    return {};
}
