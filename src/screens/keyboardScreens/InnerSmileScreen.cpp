/*
 * Sends each tapped emoji to the chat input and notes it as recent, and keeps a column at the
 * right edge free for the backspace key. Grid and tap handling come from CellsPage; the key is
 * this class's own and has to be activated, deactivated and disposed along with the page.
 */
#include "screens/keyboardScreens/InnerSmileScreen.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/list/renderers/ListItemSmiles.h"
#include "screens/chatInput/ChatInputAndroid.h"

namespace {
int quarter() { return Config::FINGER_SIZE_DOT_25(); }

// A null smile, on the signal that otherwise carries the tapped one, stands for deletion.
void deleteCharacter() { ChatInputAndroid::S_SMILE_SELECTED.invoke(nullptr); }
}

InnerSmileScreen::InnerSmileScreen()
    : CellsPage("Smiles", rendererOf<ListItemSmiles>)
{
}

void InnerSmileScreen::createView()
{
    CellsPage::createView();
    m_backspace = make<IconButton>(IconId::ASSET_ICON_BACKSPACE, Config::FINGER_SIZE_DOT_5());
    m_backspace->setOverflow(quarter(), quarter(), quarter(), quarter());
    m_backspace->tapCallback = &deleteCharacter;
    _view->addChild(m_backspace);
}

void InnerSmileScreen::drawView()
{
    CellsPage::drawView();
    m_backspace->setPosition(gridWidth() + quarter(), quarter());
}

// One finger is left for the key: a quarter as margin, a half for the icon and a quarter as margin
// again.
int InnerSmileScreen::gridWidth() const { return _width - Config::FINGER_SIZE(); }

int InnerSmileScreen::cellSide() const { return Config::fingers(0.8); }

void InnerSmileScreen::onCell(const std::shared_ptr<Smile>& smile)
{
    ChatInputAndroid::S_SMILE_SELECTED.invoke(smile);
    RichTextSmilesCodes::addSmileToRecent(smile);
}

void InnerSmileScreen::activateScreen()
{
    CellsPage::activateScreen();
    if (_isActivated)
        m_backspace->activate();
}

void InnerSmileScreen::deactivateScreen()
{
    CellsPage::deactivateScreen();
    m_backspace->deactivate();
}

void InnerSmileScreen::dispose()
{
    if (_isDisposed)
        return;
    CellsPage::dispose();
    m_backspace->dispose();
}
