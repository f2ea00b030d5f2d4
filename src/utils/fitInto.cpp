#include "utils/fitInto.h"

#include "platform/TextField.h"
#include "utils/TextUtils.h"

void fitInto(TextField& line, double room)
{
    if (line.width() <= room)
        return;
    line.setAutoSize(AutoSize::None);
    line.setWidth(room);
    TextUtils::truncate(line);
}
