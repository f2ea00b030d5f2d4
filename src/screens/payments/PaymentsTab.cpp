#include "screens/payments/PaymentsTab.h"

#include "gui/list/renderers/PayRow.h"
#include "screens/payments/PaymentsPage.h"

bool PaymentsTab::swipeAllowed() const { return !page() || !page()->isOpen(); }

bool PaymentsTab::destroyWebView() { return page() && page()->close(); }

void PaymentsTab::drawView()
{
    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, _height, PayRow::GROUND);
}
