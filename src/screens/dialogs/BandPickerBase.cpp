/*
 * Draws the frame that the band pickers share: a rounded ground, the band with title and close
 * button, and the list in the rest. drawView() works from the current _width and _height and asks
 * title() and listArea(), which subclasses supply or override.
 */
#include "screens/dialogs/BandPickerBase.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "gui/list/List.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb background = 0xF5F5F5;
}

BandPickerBase::BandPickerBase(const char* listName)
    : ListPickerBase(listName, IconId::StripClose, Config::FINGER_SIZE())
{
}

QRect BandPickerBase::listArea() const
{
    // The band takes one finger size: a dialog of 600 by 800 with a finger of 80 leaves the list
    // 600 by 720, starting at y 80.
    const int top = Config::FINGER_SIZE();
    return {0, top, _width, _height - top};
}

void BandPickerBase::drawView()
{
    Graphics& graphics = _view->graphics();
    graphics.clear();
    graphics.beginFill(background);
    graphics.drawRoundRect(0, 0, _width, _height, Config::DOUBLE_MARGIN());
    graphics.endFill();

    const double corner = Config::MARGIN();
    UI::drawRoundRect(topBox->graphics(),
        {.color = AppTheme::RED_MEDIUM,
            .width = double(_width),
            .height = double(Config::FINGER_SIZE()),
            .topLeft = corner,
            .topRight = corner});
    drawTitle(title(), AppTheme::WHITE, true);
    closeBtn->setX(_width - Config::FINGER_SIZE());

    const QRect area = listArea();
    list->view()->setPosition(area.x(), area.y());
    list->setWidthAndHeight(area.width(), area.height());
}
