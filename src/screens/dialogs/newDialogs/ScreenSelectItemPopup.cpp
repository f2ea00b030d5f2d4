/*
 * Shows rows in the newer dialog frame and hands the index of the tapped row, or -1 for the close
 * button, to the picker's callback. The rows and their renderer come in with the screen data. The
 * list lies inside the panel's scroll panel but does its own scrolling, so the two are sized
 * together in drawView(). Both ways of giving an answer run through answer().
 */
#include "screens/dialogs/newDialogs/ScreenSelectItemPopup.h"

#include "gui/components/ScrollPanel.h"
#include "gui/list/List.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/PickerData.h"

void ScreenSelectItemPopup::createView()
{
    DialogBaseScreen::createView();
    m_list = make<List>(QStringLiteral("ScreenSelectItemPopup"));
    m_list->setMask();
    scrollPanel->addObject(std::shared_ptr<Node>(m_list->view()));
}

void ScreenSelectItemPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    DialogBaseScreen::initScreen(data);
    const auto picker = dataAs<PickerData>();
    // Without picker data or a renderer the list is simply left without rows.
    if (picker && picker->renderer)
        m_list->setData(picker->rows, picker->renderer, picker->fieldLinkNames);
}

// A short list makes a short panel: rows of 300 in all under a base limit of 500 give 300, rows of
// 900 give 500.
int ScreenSelectItemPopup::getMaxContentHeight() const
{
    return std::min(m_list->innerHeight(), DialogBaseScreen::getMaxContentHeight());
}

void ScreenSelectItemPopup::drawView()
{
    if (_isDisposed)
        return;
    // The rows are measured for the width, and the panel takes the height of what lies in it.
    m_list->setWidthAndHeight(componentsWidth(), _height);
    DialogBaseScreen::drawView();
    // The panel's height is settled only now, so the list is cut to it and the remaining rows are
    // reached by scrolling.
    m_list->setWidthAndHeight(componentsWidth(), scrollPanel->getHeight());
    scrollPanel->update();
}

void ScreenSelectItemPopup::activateScreen()
{
    if (_isDisposed)
        return;
    DialogBaseScreen::activateScreen();
    m_list->activate();
    m_list->S_ITEM_TAP.add(bind<&ScreenSelectItemPopup::onItemTap>(this));
    // The list scrolls itself.
    scrollPanel->disable();
}

void ScreenSelectItemPopup::deactivateScreen()
{
    if (_isDisposed)
        return;
    DialogBaseScreen::deactivateScreen();
    m_list->deactivate();
    m_list->S_ITEM_TAP.remove(bind<&ScreenSelectItemPopup::onItemTap>(this));
}

void ScreenSelectItemPopup::answer(int index)
{
    reportAndClose(*this, [this, index] {
        if (const auto picker = dataAs<PickerData>())
            picker->callback(index, {}, {});
    });
}

void ScreenSelectItemPopup::onItemTap(const std::shared_ptr<Object>&, int index) { answer(index); }

void ScreenSelectItemPopup::onCloseTap() { answer(-1); }

void ScreenSelectItemPopup::dispose()
{
    if (_isDisposed)
        return;
    DialogBaseScreen::dispose();
    m_list->dispose();
}
