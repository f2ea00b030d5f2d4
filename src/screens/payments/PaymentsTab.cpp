#include "screens/payments/PaymentsTab.h"

#include "gui/list/renderers/PayRow.h"

void PaymentsTab::drawView()
{
    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, _height, PayRow::GROUND);
}
