/*
 * Runs a three-page introduction to gifts, with page dots and two buttons below. onNext() slides
 * to the following page and blocks input until onPageShown(); on the last page the two buttons
 * give way to a single one. finish() closes the screen and asks the chat input for its gifts.
 * Layout goes upwards from the bottom: the buttons are placed first, the dots above them, and the
 * pages in what is left.
 */
#include "screens/gifts/GiftsTutorialScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderGuideButton.h"
#include "gui/components/PageSelector.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"

namespace {
// The texts are references, so their wording is read when a page is drawn, not copied when the
// table is built.
struct TutorialPage {
    const char* name;
    IconId picture;
    const LangText& title;
    const LangText& text;
};

const TutorialPage pages[] {
    {"page1", IconId::GiftTutorial_1, Lang::giftsTitleStep1, Lang::giftsTextStep1},
    {"page2", IconId::GiftTutorial_2, Lang::giftsTitleStep2, Lang::giftsTextStep2},
    {"page3", IconId::GiftTutorial_3, Lang::giftsTitleStep3, Lang::giftsTextStep3},
};
constexpr int lastPage = int(std::size(pages)) - 1;

constexpr double slideTime = 0.3;
constexpr double fadeTime = 0.15;
constexpr Rgb titleColour = 0x3B4453;
constexpr Rgb textColour = 0x94A2AD;

int finger() { return Config::FINGER_SIZE(); }
int margin() { return Config::fingers(0.6); }
int pictureTop() { return Config::fingers(1.3); }

// The width is set before returning because wrapping decides the height that drawPage() measures.
std::shared_ptr<TextField> pageText(const QString& text, double fingers, Rgb colour, int width)
{
    auto field = UIFactory::createParagraph(fingers, colour);
    field->setText(text);
    field->setWidth(width);
    return field;
}
}

void GiftsTutorialScreen::createView()
{
    BaseScreen::createView();
    for (int i = 0; i <= lastPage; ++i) {
        m_pages.push_back(make<Sprite>());
        m_pages.back()->setVisible(i == 0);
        _view->addChild(m_pages.back());
    }
    m_dots = make<PageSelector>();
    // The names are the keys that onPageShown() selects by. They are listed one by one, unlike the
    // loops over lastPage, so a further page needs its name added here.
    m_dots->setData({pages[0].name, pages[1].name, pages[2].name});
    _view->addChild(m_dots);
    const auto add = [this](const Callback<QString>& onTap) {
        auto button = make<BitmapButton>();
        button->setStandartButtonParams(BitmapButton::Press::Darkens);
        button->setDownScale(1);
        button->tapCallback = onTap;
        _view->addChild(button);
        return button;
    };
    m_skip = add(bind<&GiftsTutorialScreen::finish>(this));
    m_next = add(bind<&GiftsTutorialScreen::onNext>(this));
}

void GiftsTutorialScreen::drawView()
{
    if (_isDisposing)
        return;
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, AppTheme::WHITE);
    drawButtons();
    m_dots->setPosition(int((_width - m_dots->width()) / 2), int(m_next->y() - 0.8 * margin() - m_dots->height()));
    for (int i = 0; i <= lastPage; ++i)
        drawPage(i);
}

void GiftsTutorialScreen::drawButtons()
{
    // Two buttons and three margins fill the width: with 1000 and a margin of 60 each button gets
    // 410, the left one starting at 60 and the right one at 530. On the last page the remaining
    // button is centred by the width it turns out to have.
    const int width = (_width - 3 * margin()) / 2;
    const bool isLast = m_page == lastPage;
    m_skip->setBitmapData(renderGuideButton(Lang::skip, false, width), true);
    m_next->setBitmapData(
        renderGuideButton(isLast ? Lang::praiseNow : Lang::textNext, true, isLast ? -1 : width), true);
    const double y = _height - Config::APPLE_BOTTOM_OFFSET() - margin() - m_next->height();
    m_skip->setPosition(margin(), y);
    m_next->setPosition(isLast ? int((_width - m_next->width()) / 2) : 2 * margin() + width, y);
}

// The picture gets what the texts leave.
void GiftsTutorialScreen::drawPage(int index)
{
    const TutorialPage& content = pages[index];
    const int width = _width - 2 * margin();
    const auto title = pageText(content.title, 0.42, titleColour, width);
    const auto text = pageText(content.text, 0.3, textColour, width);
    // The 3.1 fingers taken off are the picture's top (1.3), the gap under it (0.8) and the 1.0
    // kept around the text. With a finger of 100, dots at 1200, a title of 60 and a text of 140,
    // room is 690.
    const double room = m_dots->y() - 1.6 * finger() - title->height() - text->height() - 1.5 * finger();
    const int pictureSide = std::max(1, std::min(int(room), width));
    const auto picture = make<Picture>(drawIcon(content.picture, pictureSide, pictureSide));
    picture->setPosition(int((_width - picture->width()) / 2), pictureTop());
    picture->setVisible(room >= finger()); // a smaller one looks like dirt
    // The lowest end allowed for the title, which keeps the text half a finger above the dots. In
    // the example above it is 960, so the title starts at 900, just where the picture's end at 820
    // plus the gap puts it. A picture limited by the width is shorter, and the title moves up with
    // it.
    const double titleEnd = m_dots->y() - text->height() - 1.0 * finger();
    title->setPosition(int((_width - title->width()) / 2),
        int(std::min(pictureTop() + picture->height() + 0.8 * finger(), titleEnd - title->height())));
    text->setPosition(int((_width - text->width()) / 2), int(title->y() + title->height() + 0.5 * finger()));
    // Pages are rebuilt on each draw, so the old nodes have to go first.
    m_pages[index]->removeChildren();
    for (const std::shared_ptr<Node>& part :
        {std::shared_ptr<Node>(picture), std::shared_ptr<Node>(title), std::shared_ptr<Node>(text)})
        m_pages[index]->addChild(part);
}

// --- Pages ---

void GiftsTutorialScreen::onNext()
{
    if (m_page == lastPage) {
        finish();
        return;
    }
    const auto old = m_pages[m_page];
    const auto next = m_pages[++m_page];
    // Both buttons stay off during the slide. A second tap would start another one, while
    // onPageShown() hides just the page before the current one.
    m_isChanging = true;
    updateInput();
    next->setVisible(true);
    next->setX(_width);
    Tween::to(old, {.time = slideTime, .x = -_width});
    Tween::to(next, {.time = slideTime, .x = 0, .onEnd = bind<&GiftsTutorialScreen::onPageShown>(this)});
    if (m_page < lastPage)
        return;
    // Two fades of 0.15 s take as long as the slide: both buttons fade out, then the last one is
    // drawn while invisible and fades in. The left button stays transparent.
    for (const auto& button : {m_skip, m_next})
        Tween::to(button, {.time = fadeTime, .alpha = 0});
    Delayed::seconds(fadeTime, bind<&GiftsTutorialScreen::showLastButton>(this));
}

void GiftsTutorialScreen::showLastButton()
{
    // m_page is already the last page here, so this draws the single centred button.
    drawButtons();
    Tween::to(m_next, {.time = fadeTime, .alpha = 1});
}

void GiftsTutorialScreen::onPageShown()
{
    m_isChanging = false;
    m_pages[m_page - 1]->setVisible(false);
    m_dots->select(pages[m_page].name);
    updateInput();
}

void GiftsTutorialScreen::finish()
{
    // Reached from the skip button as well as from the last page, so skipping also leads to the
    // gifts; only onBack() leaves without them.
    ServiceScreenManager::closeView();
    ChatInputAndroid::S_ATTACH.invoke(ChatInputAndroid::ATTACH_GIFT);
}

void GiftsTutorialScreen::onBack() { ServiceScreenManager::closeView(); }

// --- Life ---

void GiftsTutorialScreen::updateInput()
{
    // Also called when the screen is activated in the middle of a slide; the buttons then wait for
    // onPageShown().
    const bool takesInput = _isActivated && !m_isChanging && !_isDisposing;
    setActive(takesInput, m_next);
    setActive(takesInput && m_page < lastPage, m_skip);
}

void GiftsTutorialScreen::activateScreen()
{
    BaseScreen::activateScreen();
    updateInput();
}

void GiftsTutorialScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateInput();
}

void GiftsTutorialScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // A pending call would draw and fade buttons that are already disposed of. The callback is
    // bound the same way as in onNext(), so that it can be matched.
    Delayed::cancel(bind<&GiftsTutorialScreen::showLastButton>(this));
    m_skip->dispose();
    m_next->dispose();
    m_dots->dispose();
}
