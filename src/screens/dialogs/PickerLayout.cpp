/*
 * Lays out a title field and sizes a list to its rows, keeping no state of its own.
 */
#include "screens/dialogs/PickerLayout.h"

#include "Config.h"
#include "gui/list/List.h"
#include "platform/TextField.h"
#include "utils/TextUtils.h"

void PickerLayout::setTitle(TextField& field, const QString& title, int pickerWidth, Rgb colour, bool bold)
{
    field.setFormat({.size = double(Config::FINGER_SIZE_DOT_25()), .colour = colour, .bold = bold});
    field.setPosition(Config::DOUBLE_MARGIN(), 2.5 * Config::MARGIN());
    field.setWidth(pickerWidth - Config::DOUBLE_MARGIN() - Config::FINGER_SIZE());
    field.setText(title);
    field.setHeight(field.textHeight() + 4);
    TextUtils::truncate(field);
}

int PickerLayout::fitToRows(List& list, int width, int most)
{
    most = std::max(0, most);
    // The first sizing lays the rows out for this width, so innerHeight() can be read. With `most`
    // 500, rows of 300 give 300 and rows of 800 give 500; a negative `most` counts as 0.
    list.setWidthAndHeight(width, most);
    const int height = std::min(most, list.innerHeight());
    list.setWidthAndHeight(width, height);
    return height;
}
