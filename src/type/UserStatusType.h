#pragma once

enum class UserStatusType {
    BLOCKED, // by the signed-in user
    REGULAR,
    UNSELECTED, // a candidate of a picker
    SELECTED,
};
