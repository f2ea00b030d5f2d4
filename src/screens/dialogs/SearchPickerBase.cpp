/*
 * Puts a search input one finger below the top of a band picker and passes its text on with every
 * change. The derived class gives the label and does the searching; the list gets its place from
 * listArea(), which starts below the input.
 */
#include "screens/dialogs/SearchPickerBase.h"

#include "Config.h"
#include "gui/input/Input.h"

namespace {
constexpr int leastHeight = 300;
}

void SearchPickerBase::createView()
{
    BandPickerBase::createView();
    m_search = make<Input>();
    m_search->setParams(searchLabel(), QString::fromLatin1(Input::MODE_INPUT));
    m_search->view()->setY(Config::FINGER_SIZE());
    m_search->getTextField()->onShownText().add(bind<&SearchPickerBase::onSearchChanged>(this));
    _view->addChild(m_search->view());
}

QRect SearchPickerBase::listArea() const
{
    return {0, Config::FINGER_SIZE() + m_search->height(), _width, _height - Config::FINGER_SIZE_DOUBLE()};
}

void SearchPickerBase::drawView()
{
    // A height of 200 becomes 300 here, before the base class draws and before listArea() reckons
    // with it.
    _height = std::max(_height, leastHeight);
    m_search->setWidth(_width);
    BandPickerBase::drawView();
}

void SearchPickerBase::activateScreen()
{
    BandPickerBase::activateScreen();
    if (!_isActivated)
        return;
    m_search->activate();
}

void SearchPickerBase::deactivateScreen()
{
    if (_isDisposed)
        return;
    BandPickerBase::deactivateScreen();
    m_search->deactivate();
}

// Lower case spares search() the case of what was typed, but the texts it compares with must be
// lowered too.
void SearchPickerBase::onSearchChanged() { search(m_search->getTextField()->shownText().toLower()); }

void SearchPickerBase::dispose()
{
    if (_isDisposed)
        return;
    BandPickerBase::dispose();
    m_search->dispose();
}
