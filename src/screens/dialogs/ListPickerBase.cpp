/*
 * Builds and runs the frame of a picker: a named list, a header box with the title, and a close
 * button. Activation starts the list and sends taps on its rows to onItemTap(), which the subclass
 * supplies; a tap on the button goes to onCloseTap(), which closes the dialog unless overridden.
 * The subclass calls drawTitle() and sets the size of the list itself.
 */
#include "screens/dialogs/ListPickerBase.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/list/List.h"
#include "platform/TextField.h"
#include "sys/dialogManager/DialogManager.h"
#include "utils/TextUtils.h"

ListPickerBase::ListPickerBase(const char* listName, IconId closeIcon, int closeIconHeight)
    : m_listName(listName)
    , m_closeIcon(closeIcon)
    , m_closeIconHeight(closeIconHeight)
{
}

void ListPickerBase::createView()
{
    BaseScreen::createView();
    list = make<List>(QString::fromLatin1(m_listName));
    list->setMask();
    topBox = make<Sprite>();
    m_title = make<TextField>();
    topBox->addChild(m_title);
    closeBtn = make<IconButton>(m_closeIcon, m_closeIconHeight);
    closeBtn->setStandartButtonParams();
    closeBtn->tapCallback = bind<&ListPickerBase::onCloseTap>(this);
    // The order of adding is the drawing order: the header covers the list, and the button lies
    // above both.
    _view->addChild(list->view());
    _view->addChild(topBox);
    _view->addChild(closeBtn);
}

void ListPickerBase::drawTitle(const QString& title, Rgb colour, bool bold)
{
    m_title->setFormat({.size = double(Config::FINGER_SIZE_DOT_25()), .colour = colour, .bold = bold});
    m_title->setPosition(Config::DOUBLE_MARGIN(), 2.5 * Config::MARGIN());
    // A finger's width stays free on the right for the close button.
    m_title->setWidth(_width - Config::DOUBLE_MARGIN() - Config::FINGER_SIZE());
    m_title->setText(title);
    // The height is measured, so the text and width must be set before.
    m_title->setHeight(m_title->textHeight() + 4);
    TextUtils::truncate(*m_title);
}

void ListPickerBase::activateScreen()
{
    BaseScreen::activateScreen();
    if (!_isActivated)
        return;
    list->activate();
    list->S_ITEM_TAP.add(bind<&ListPickerBase::onItemTap>(this));
    closeBtn->activate();
}

void ListPickerBase::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    list->deactivate();
    closeBtn->deactivate();
}

void ListPickerBase::onCloseTap() { DialogManager::closeDialog(); }

void ListPickerBase::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    list->dispose();
    closeBtn->dispose();
    topBox->graphics().clear();
}
