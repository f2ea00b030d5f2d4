/*
 * Draws a panel of header, list and optional footer in the middle of the screen, and reports the
 * tapped row, or null when it is closed without one. The height follows from the list, and the
 * other positions follow from the height. A subclass reserves room below the list through
 * footerHeight() and reports its own answers through doCallBack().
 */
#include "screens/dialogs/ScreenPayDialog.h"

#include "Config.h"
#include "data/SectionTitle.h"
#include "gui/button/IconButton.h"
#include "gui/list/List.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb panelColour = 0xF5F5F5;
constexpr int lineHeight = 2;
}

ScreenPayDialog::ScreenPayDialog()
    : ListPickerBase("PayPicker", IconId::CloseButtonIcon, Config::FINGER_SIZE_DOT_35())
{
}

void ScreenPayDialog::createView()
{
    ListPickerBase::createView();
    const int half = Config::FINGER_SIZE_DOT_5();
    closeBtn->setOverflow(half, half, half, Config::FINGER_SIZE_DOT_25());
}

void ScreenPayDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListPickerBase::initScreen(data);
    const auto picker = dataAs<PickerData>();
    if (!picker)
        return;
    _params.title = picker->title;
    list->setData(picker->rows, picker->renderer, picker->fieldLinkNames);
}

void ScreenPayDialog::drawView()
{
    const int header = Config::FINGER_SIZE();
    // The list may take what header and footer leave. On a screen of 1000 with a header of 100, no
    // footer and a list that takes 300, the panel is 400 high and starts at 300.
    const int height = header + list->fitToRows(_width, _height - header - footerHeight()) + footerHeight();
    const int top = int((_height - height) * 0.5);
    drawHeader();

    Graphics& graphics = _view->graphics();
    graphics.clear();
    graphics.fillRect(0, top, _width, height, panelColour);
    topBox->setY(top);
    list->view()->setY(top + header);
    closeBtn->setPosition(
        _width - closeBtn->width() - closeBtn->LEFT_OVERFLOW, int(top + (header - closeBtn->height()) * 0.5));
}

void ScreenPayDialog::drawHeader()
{
    const int height = Config::FINGER_SIZE();
    const int margin = Config::DOUBLE_MARGIN();
    Graphics& graphics = topBox->graphics();
    graphics.clear();
    graphics.fillRect(0, 0, _width, height, AppTheme::GREY_LIGHT);
    // A line along the lower edge, inside the header: from 98 to 100 in a header of 100.
    graphics.fillRect(margin, height - lineHeight, _width - 2 * margin, lineHeight, AppTheme::GREY_SEMI_LIGHT);
    drawTitle(_params.title.toUpper(), AppTheme::GREY_DARK, false);
}

void ScreenPayDialog::doCallBack(const std::shared_ptr<Object>& row)
{
    if (const auto picker = dataAs<PickerData>())
        picker->onPicked(row);
}

void ScreenPayDialog::onItemTap(const std::shared_ptr<Object>& row)
{
    // A title can't be chosen, and a tap on it leaves the dialog open.
    if (_isDisposed || std::dynamic_pointer_cast<SectionTitle>(row))
        return;
    // doCallBack() reads the data only after this, so closing has to leave it in place.
    DialogManager::closeDialog();
    doCallBack(row);
}

void ScreenPayDialog::onCloseTap()
{
    DialogManager::closeDialog();
    doCallBack(nullptr);
}
