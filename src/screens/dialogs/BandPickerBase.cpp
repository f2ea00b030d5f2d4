#include "screens/dialogs/BandPickerBase.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "gui/list/List.h"
#include "platform/TextField.h"
#include "screens/dialogs/PickerLayout.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb background = 0xF5F5F5;
}

void BandPickerBase::createView()
{
    BaseScreen::createView();
    m_list = make<List>(QString::fromLatin1(m_listName));
    m_list->setMask();
    m_band = make<Sprite>();
    m_title = make<TextField>();
    m_band->addChild(m_title);
    m_closeButton = make<IconButton>(IconId::StripClose, Config::FINGER_SIZE());
    m_closeButton->setStandartButtonParams();
    m_closeButton->tapCallback = bind<&BandPickerBase::onCloseTap>(this);
    _view->addChild(m_list->view());
    _view->addChild(m_band);
    _view->addChild(m_closeButton);
}

QRect BandPickerBase::listArea() const
{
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
    UI::drawRoundRect(m_band->graphics(),
        {.color = AppTheme::RED_MEDIUM,
            .width = double(_width),
            .height = double(Config::FINGER_SIZE()),
            .topLeft = corner,
            .topRight = corner});
    PickerLayout::setTitle(*m_title, title(), _width, AppTheme::WHITE, true);
    m_closeButton->setX(_width - Config::FINGER_SIZE());

    const QRect area = listArea();
    m_list->view()->setPosition(area.x(), area.y());
    m_list->setWidthAndHeight(area.width(), area.height());
    m_list->tapperInstance()->setBounds();
}

void BandPickerBase::activateScreen()
{
    BaseScreen::activateScreen();
    if (!_isActivated)
        return;
    m_list->activate();
    m_list->S_ITEM_TAP.add(bind<&BandPickerBase::onItemTap>(this));
    m_closeButton->activate();
}

void BandPickerBase::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_list->deactivate();
    m_closeButton->deactivate();
}

void BandPickerBase::onCloseTap() { DialogManager::closeDialog(); }

void BandPickerBase::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    m_list->dispose();
    m_closeButton->dispose();
    m_band->graphics().clear();
}
