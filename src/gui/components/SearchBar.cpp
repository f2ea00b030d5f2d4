/*
 * A bar that rests as a lone search icon and opens into a dark red strip with a back button, a
 * text field and a cross. setMode switches the parts that follow the mode alone, and
 * updateVisibility then derives the others from the back button and from whether the field is
 * blank. A change of the text comes in through onShownText, which passes it on to the listeners of
 * S_CHANGED; where a tap changes the mode without changing the text, tellChange is called
 * directly. The buttons take taps from the first setSize on, not from construction.
 */
#include "gui/components/SearchBar.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/input/Input.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
constexpr Rgb promptColour = 0xC98282;

int iconSize() { return Config::fingers(0.4); }

std::shared_ptr<BitmapButton> makeButton(IconId icon, int size)
{
    auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->setBitmapData(makeIcon(icon, size, size));
    return button;
}

std::shared_ptr<Input> makeInput(Rgb colour)
{
    auto input = make<Input>();
    // The field that is typed into lies over the prompt, so its ground has to be transparent for
    // the prompt to show through.
    input->setBackgroundAlpha(0);
    input->setBorderVisibility(false);
    input->setTextColor(colour);
    input->setMode(Input::MODE_INPUT);
    return input;
}
}

void SearchBar::construct()
{
    _view = make<Sprite>();
    m_background = make<Sprite>();
    // Drawn one unit wide and high, so that setSize can stretch it to whatever the bar measures.
    m_background->graphics().fillRect(0, 0, 1, 1, AppTheme::RED_DARK);

    const int margin = Config::MARGIN();
    // The overflow fills the icon up to a whole finger: with a finger of 100 and an icon of 40 it
    // is 30 on each side.
    const int aroundIcon = (Config::FINGER_SIZE() - iconSize()) / 2;
    m_search = makeButton(IconId::SearchButtonIconWhite, iconSize());
    m_search->setOverflow(aroundIcon, aroundIcon, aroundIcon, aroundIcon);
    m_search->tapCallback = bind<&SearchBar::onSearchTap>(this);
    m_back = makeButton(IconId::IconBack, int(Config::fingers(0.85) * 0.38));
    m_back->setStandartButtonParams(BitmapButton::Press::Grows);
    m_back->setOverflow(
        margin, margin, int(margin + 0.5 * Config::FINGER_SIZE()), int(margin + 0.3 * Config::FINGER_SIZE()));
    m_back->tapCallback = bind<&SearchBar::onBackTap>(this);
    m_clear = makeButton(IconId::CloseButtonIconWhite, iconSize());
    m_clear->setOverflow(margin, margin, margin, margin);
    m_clear->tapCallback = bind<&SearchBar::onClearTap>(this);

    m_prompt = makeInput(promptColour);
    m_input = makeInput(AppTheme::WHITE);
    m_input->setInUse(true);
    m_input->getTextField()->onShownText().add(bind<&SearchBar::onShownText>(this));
    m_input->activate();

    // Later children lie on top: the background comes first, the field goes over the prompt, and
    // the cross over both.
    _view->addChild(m_background);
    _view->addChild(m_search);
    _view->addChild(m_back);
    _view->addChild(m_prompt->view());
    _view->addChild(m_input->view());
    _view->addChild(m_clear);
    // Comes last, since it touches the buttons, both fields and the background.
    setMode(MODE_REST);
}

void SearchBar::setSize(int width, int height, int roomAbove)
{
    if (isDisposed())
        return;
    m_background->setWidth(width);
    // The background starts above the bar and still ends at its lower edge: with a height of 80
    // and 20 above, it runs from -20 for 100 units, down to 80.
    m_background->setY(-roomAbove);
    m_background->setHeight(height + roomAbove);
    const int margin = Config::DOUBLE_MARGIN();
    const auto place
        = [height](Node& part, double x, double partHeight) { part.setPosition(x, int((height - partHeight) / 2)); };
    place(*m_back, margin, m_back->height());
    // The search icon and the cross share the right end. They do not show together, because one
    // needs the back button hidden and the other needs it visible.
    place(*m_search, width - margin - m_search->width(), m_search->height());
    place(*m_clear, width - margin - m_clear->width(), m_clear->height());
    for (const auto& button : {m_back, m_search, m_clear})
        button->activate();

    const int inputX = int(margin + m_back->width() + margin);
    place(*m_input->view(), inputX, m_input->height());
    // Centred by the height of the field, not its own, so that prompt and typed text stand on one
    // line.
    place(*m_prompt->view(), inputX + Config::MARGIN(), m_input->height());
    // What is typed ends before the cross.
    const int inputWidth = int(m_clear->x()) - inputX;
    m_input->setWidth(inputWidth);
    m_prompt->setWidth(inputWidth);
}

void SearchBar::setMode(Mode mode)
{
    if (isDisposed())
        return;
    m_mode = mode;
    const bool searches = mode == MODE_ACTIVATE;
    m_prompt->setLabelText(Lang::textSearch); // the language may have changed
    // Must be set before updateVisibility, which reads the back button to choose between the
    // search icon and the cross.
    m_back->setVisible(searches);
    m_input->view()->setVisible(searches);
    m_background->setVisible(searches);
    if (searches)
        m_input->setFocus();
    else if (m_input->getTextField()->hasFocus())
        Stage::current()->setFocus(nullptr); // a hidden field must not keep the keyboard
    updateVisibility();
}

void SearchBar::updateVisibility()
{
    const bool isEmpty = m_input->getTextField()->isBlank();
    m_search->setVisible(!m_back->visible());
    // iPhones have one on their keyboard.
    m_clear->setVisible(m_back->visible() && !isEmpty && !Config::PLATFORM_APPLE());
    // The prompt goes by the mode and gives way as soon as the field is no longer blank.
    m_prompt->view()->setVisible(m_mode == MODE_ACTIVATE && isEmpty);
    UPDATE_STATE.invoke();
}

QString SearchBar::text() const { return m_input->getTextField()->shownText(); }

void SearchBar::reset()
{
    if (isDisposed())
        return;
    setMode(MODE_REST);
    // Emptying a field with text is reported through onShownText. One that was empty already has
    // no change to report, so listeners learn of the new mode from here.
    const bool wasEmpty = text().isEmpty();
    m_input->setValue({});
    if (wasEmpty)
        tellChange();
}

int SearchBar::getIconWidth() const { return view() && view()->visible() ? int(m_search->fullWidth()) : 0; }

// Read off the search icon, which updateVisibility hides exactly when the back button shows.
bool SearchBar::inSearchState() const { return !m_search->visible(); }

void SearchBar::tellChange() { S_CHANGED.invoke(shared(this)); }

void SearchBar::onShownText()
{
    if (isDisposed())
        return;
    // While the bar is inactive a change of text is still announced, but the cross and the prompt
    // stay as they were until the next updateVisibility.
    if (m_isActive)
        updateVisibility();
    tellChange();
}

void SearchBar::onSearchTap()
{
    setMode(MODE_ACTIVATE);
    // Opening the bar changes no text, so the new mode has to be announced here.
    tellChange();
}

void SearchBar::onBackTap() { reset(); }

void SearchBar::onClearTap()
{
    m_input->setValue({});
    m_input->setFocus();
    // Needed for a bar that is not active, where onShownText leaves the visibility alone.
    updateVisibility();
}

void SearchBar::dispose()
{
    if (isDisposed())
        return;
    MobileClip::dispose();
    for (const auto& button : {m_search, m_back, m_clear})
        button->dispose();
    m_input->dispose();
    m_prompt->dispose();
}
