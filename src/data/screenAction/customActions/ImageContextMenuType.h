#pragma once

// What an action of the image viewer's menu does: its data, as a NumberValue.
enum class ImageContextMenuType {
    SAVE,
    FORWARD,
    OPEN,
    OPEN_ORBIFYN_PROFILE,
    REMOVE_MESSAGE,
};
