/*
 * Gives a field a fixed width and lets truncate shorten its text to that.
 */
#include "utils/fitInto.h"

#include "platform/TextField.h"
#include "utils/TextUtils.h"

void fitInto(TextField& line, double room)
{
    if (line.width() <= room)
        return;
    // A field that still followed its text would not keep the width that truncate measures
    // against.
    line.setAutoSize(AutoSize::None);
    line.setWidth(room);
    TextUtils::truncate(line);
}

void setLine(TextField& field, const QString& text, double width)
{
    field.setMultiline(false);
    field.setWordWrap(false);
    field.setAutoSize(AutoSize::None);
    field.setText(text);
    field.setWidth(width);
    field.setHeight(field.textHeight() + 4);
    TextUtils::truncate(field);
}
