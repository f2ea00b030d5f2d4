/*
 * Gives a banner its default content again; its colours and in-use mark stay.
 */
#include "sys/notificationManager/NotificationVO.h"

void NotificationVO::reset()
{
    type = TYPE_DEFAULT;
    hasIcon = false;
    message.clear();
    callback = {};
    callbackData = nullptr;
    iconType = 1;
}
