/*
 * A three-way choice, so that leaving things unchanged needs no second flag.
 */
#pragma once

enum class UserBlockStatusType {
    UNBLOCK,
    BLOCK,
    NO_CHANGE,
};
