/*
 * Builds the scrolling form of a channel and turns what the user edits into calls of
 * onDescription() and onMode(). Subclasses add the parts in their own order and hold the values,
 * which are read afresh through description() and mode() whenever needed. Edits that change
 * nothing are not passed on. Activity depends on both the screen's activation and m_isLocked, so a
 * dialog that closes doesn't wake a locked form.
 */
#include "screens/chat/ChannelFormScreen.h"

#include "Config.h"
#include "data/LinkRow.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/setActive.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/input/TextComposer.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/base/FullscreenTextEditor.h"
#include "sys/auth/inThisSession.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "type/Screens.h"
#include "vo/chat/ChatSettingsRemote.h"

namespace {
struct ChannelMode {
    const char* value;
    const LangText& label;
};

// The index of an entry is also the id of its row in the dialog; chooseMode() and onModeChosen()
// rely on that.
const ChannelMode modes[] = {
    {ChatSettingsRemote::MODE_ALL, Lang::textAll},
    {ChatSettingsRemote::MODE_MODERATED, Lang::textModerators},
    {ChatSettingsRemote::MODE_OWNER, Lang::textOwner},
};

// An unknown mode lets everybody write.
const ChannelMode& modeOf(const QString& value)
{
    // Gives a reference into the table, not a copy, so that two modes can be compared by address.
    const auto* const found
        = std::ranges::find_if(modes, [&](const ChannelMode& mode) { return value == QLatin1String(mode.value); });
    return found == std::end(modes) ? modes[0] : *found;
}

int margin() { return Config::DOUBLE_MARGIN(); }
int gapBelowRows() { return Config::MARGIN() / 2; }
}

// --- Building ---

void ChannelFormScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_column = make<SettingsColumn>(m_panel, SettingsRow::Room::ForPictures, gapBelowRows());
    m_topBar = make<TopBarScreen>();
    // The panel goes in first, so the top bar lies over rows that scroll.
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
}

// A screen 640 wide with a double margin of 40 leaves 560.
int ChannelFormScreen::contentWidth() const { return _width - 2 * margin(); }

void ChannelFormScreen::sizePanel(ScrollPanel& panel, int height) { panel.setWidthAndHeight(_width, height, false); }

void ChannelFormScreen::drawView()
{
    const int top = TopBarScreen::trueHeight();
    m_topBar->drawView(_width);
    m_panel->view()->setY(top);
    sizePanel(*m_panel, _height - top);
    layOut();
}

void ChannelFormScreen::layOut()
{
    // A subclass may do without a title. The panel is updated last, once the rows have their
    // places.
    if (m_title) {
        m_title->setX(margin());
        m_title->draw(contentWidth());
    }
    m_column->layOut({margin(), Config::MARGIN()}, contentWidth());
    m_panel->update();
}

const std::shared_ptr<TitleTextEditor>& ChannelFormScreen::addTitle()
{
    m_title = make<TitleTextEditor>();
    m_column->add(m_title);
    m_column->addSpace(gapBelowRows());
    return m_title;
}

// --- The description ---

void ChannelFormScreen::addDescription()
{
    m_column->addRow({.icon = IconId::IconInfoClip,
        .title = Lang::aboutChannel,
        .hasArrow = true,
        .onTap = bind<&ChannelFormScreen::editDescription>(this)});
}

void ChannelFormScreen::editDescription()
{
    // Made at the first use and kept until clearView().
    if (!m_editor)
        m_editor = make<FullscreenTextEditor>();
    // The editor gets the same _data that onShowComplete() asks about an unfinished text.
    m_editor->editText(description(), bind<&ChannelFormScreen::onDescriptionEdited>(this), _data);
}

void ChannelFormScreen::onDescriptionEdited(bool ok, const QString& text)
{
    if (ok && text != description())
        onDescription(text);
}

// --- Who may write ---

void ChannelFormScreen::addMode()
{
    // Reads mode() at once, so the subclass needs its value before this call. showMode() and
    // setModeIsEnabled() may follow only after it, as they use m_mode unchecked.
    m_mode = m_column->addRow({.icon = IconId::ModeratorIcon,
        .title = Lang::textMode,
        .rightText = modeOf(mode()).label,
        .hasArrow = true,
        .onTap = bind<&ChannelFormScreen::chooseMode>(this)});
}

void ChannelFormScreen::showMode()
{
    // Changes a copy of the content, so that icon, title and tap handler stay as they are.
    SettingsRow::Content content = m_mode->content();
    content.rightText = modeOf(mode()).label;
    m_mode->setContent(content);
}

void ChannelFormScreen::setModeIsEnabled(bool enabled) { m_mode->setIsEnabled(enabled); }

void ChannelFormScreen::chooseMode()
{
    std::vector<std::shared_ptr<LinkRow>> rows;
    // The size before each push serves as the id: 0, 1, 2.
    for (const ChannelMode& mode : modes)
        rows.push_back(make<LinkRow>(mode.label, int(rows.size())));
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = Lang::textMode,
            .rows = rows,
            .renderer = rendererOf<ListLink>,
            .callback = inThisSession(answerTo<&ChannelFormScreen::onModeChosen>(this)),
        }));
}

void ChannelFormScreen::onModeChosen(const std::shared_ptr<LinkRow>& row)
{
    // The answer may come after the screen is gone, or without a choice.
    if (_isDisposed || !row || row->id < 0)
        return;
    const ChannelMode& chosen = modes[row->id];
    // An unknown mode counts as the first entry, so choosing that one then changes nothing.
    if (&chosen != &modeOf(mode()))
        onMode(QString::fromLatin1(chosen.value));
}

// --- Life ---

void ChannelFormScreen::setIsLocked(bool locked)
{
    // Stored even while the screen is inactive; activateScreen() takes it into account later.
    m_isLocked = locked;
    if (!_isDisposing)
        updateActivity(_isActivated && !m_isLocked);
}

void ChannelFormScreen::updateActivity(bool isOn)
{
    setActive(isOn, m_topBar, m_column, m_title);
    isOn ? m_panel->enable() : m_panel->disable();
}

void ChannelFormScreen::onShowComplete()
{
    // Opens the editor again if a text was left unfinished.
    if (TextComposer::isUnfinished(_data))
        editDescription();
}

void ChannelFormScreen::activateScreen()
{
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    // Not simply true: a request may still run when the screen comes back.
    updateActivity(!m_isLocked);
}

void ChannelFormScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    updateActivity(false);
}

void ChannelFormScreen::clearView()
{
    // The editor and the title exist only if they were used; the rest was made in createView().
    if (m_editor)
        m_editor->dispose();
    if (m_title)
        m_title->dispose();
    m_column->dispose();
    m_topBar->dispose();
    m_panel->dispose();
    BaseScreen::clearView();
}
