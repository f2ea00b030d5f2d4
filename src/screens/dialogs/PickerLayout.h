#pragma once

#include "platform/Colour.h"

#include <QString>

class List;
class TextField;

// What the pickers' headers and lists have in common.
class PickerLayout {
public:
    // One line, cut before the close button.
    static void setTitle(TextField& field, const QString& title, int pickerWidth, Rgb colour, bool bold);
    // Makes the list as high as its rows, which are measured for the width, but no higher than `most`.
    static int fitToRows(List& list, int width, int most);
};
