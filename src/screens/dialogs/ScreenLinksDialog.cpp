/*
 * Shows the picker's rows in a popup that is as high as they need, and hands the tapped row to
 * onPicked. initScreen() puts the rows into the list and decides whether the dialog turns itself;
 * drawView() then runs turn() before it lays out the list, and runs again on each change of
 * orientation. The close button answers through onPicked as well, with a LinkRow made for it.
 */
#include "screens/dialogs/ScreenLinksDialog.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "gui/list/List.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/theme/AppTheme.h"

namespace {
// Goes into the LinkRow that the close button reports, so that the listener can tell it from a
// real choice.
constexpr int closed = -1;

int widest() { return 8 * Config::FINGER_SIZE(); }
}

void ScreenLinksDialog::createView()
{
    PopupDialogBase::createView();
    m_list = make<List>(QStringLiteral("LinksPicker"));
    m_list->setMask();
    m_list->setBackgroundColor(AppTheme::WHITE);
    m_list->setBackground(true);
    container->addChild(m_list->view());
}

void ScreenLinksDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PopupDialogBase::initScreen(data);
    const auto picker = dataAs<PickerData>();
    if (!picker)
        return;
    // The capitals are written into the data object itself, so whoever else holds it sees them
    // too.
    picker->title = picker->title.toUpper();
    m_list->setData(picker->rows, picker->renderer);
    m_turns = picker->listenScreenRotation && Config::PLATFORM_APPLE(); // elsewhere the whole app turns
    if (m_turns)
        hear<NativeExtensionController::S_ORIENTATION_CHANGE>(bind<&ScreenLinksDialog::drawView>(this));
}

// A phone that plays a video turns its picture, not the app: the view turns itself, within its own area.
void ScreenLinksDialog::turn()
{
    const QString& orientation = MobileGui::currentOrientation;
    const bool isLeft = orientation == QLatin1String("rotatedLeft");
    const bool isRight = orientation == QLatin1String("rotatedRight");
    const bool isUpright = orientation == QLatin1String("default") || orientation == QLatin1String("upsideDown");
    // Any other orientation leaves the rotation and the sizes as they were.
    if (isLeft || isRight || isUpright) {
        _view->setRotation(isLeft ? 90 : isRight ? -90 : 0);
        // The view turns about its upper left corner and has to be moved back into its area. In an
        // area of 400 by 800, a turn by 90 puts the content to the left of the origin, so it moves
        // right by 400; a turn by -90 puts it above, so it moves down by 800.
        _view->setPosition(isLeft ? _width : 0, isRight ? _height : 0);
        screenWidth = isUpright ? _width : _height;
        screenHeight = isUpright ? _height : _width;
    }
    contentWidth = std::min(screenWidth, widest());
}

void ScreenLinksDialog::drawView()
{
    // Sets the sizes that the layout below reads, such as contentWidth, so it has to come first.
    if (m_turns)
        turn();
    PopupDialogBase::drawView();
    const int height = m_list->fitToRows(contentWidth, int(getMaxContentHeight()));
    // The list starts where the drawing of the base class has ended. updateBack() follows once
    // contentHeight includes the list.
    contentHeight = int(positionDrawing) + height;
    m_list->view()->setY(positionDrawing);
    updateBack();
}

void ScreenLinksDialog::activateScreen()
{
    PopupDialogBase::activateScreen();
    if (!_isActivated)
        return;
    m_list->activate();
    m_list->S_ITEM_TAP.add(bind<&ScreenLinksDialog::onItemTap>(this));
}

void ScreenLinksDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PopupDialogBase::deactivateScreen();
    m_list->deactivate();
}

void ScreenLinksDialog::onItemTap(const std::shared_ptr<Object>& row)
{
    // Titles are rows as well, but no answer: the sheet stays open.
    if (_isDisposed || std::dynamic_pointer_cast<SectionTitle>(row))
        return;
    DialogManager::closeDialog();
    dataAs<PickerData>()->onPicked(row);
}

void ScreenLinksDialog::onCloseButtonClick()
{
    reportAndClose(*this, [this] {
        if (const auto picker = dataAs<PickerData>())
            picker->onPicked(make<LinkRow>(QString(), closed));
    });
}

void ScreenLinksDialog::dispose()
{
    if (_isDisposed)
        return;
    PopupDialogBase::dispose();
    m_list->dispose();
}
