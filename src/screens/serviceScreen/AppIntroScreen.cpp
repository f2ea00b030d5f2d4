/*
 * Shows the pages of the table below one after another, with a skip button, a next button and a
 * row of dots. drawView lays out the whole screen for a new size; onNext draws the following page
 * beside the current one and slides both, and onSlid tidies up afterwards. m_page tells which page
 * is meant, m_current and m_former hold the sprites, and m_isSliding keeps the buttons off until
 * the slide is over. On the last page the next button turns into a start button. Both ways out,
 * skipping and starting, end in finish.
 */
#include "screens/serviceScreen/AppIntroScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderGuideButton.h"
#include "gui/components/PageSelector.h"
#include "gui/components/setActive.h"
#include "gui/homeMarkRoom.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "sys/assets/makeIcon.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb dotColour = 0xAAAAA9;
constexpr Rgb currentDotColour = 0xE22027;
constexpr double slideTime = 0.3;
constexpr double fadeTime = 0.15;
constexpr double pressTime = 0.1;
constexpr double pressTint = 0.2;

struct IntroPage {
    const char* id;
    IconId picture; // with words in Russian
    IconId otherPicture;
    LangText title;
    LangText text;
    bool isAtRight = false; // the picture stands at the edge
};
const IntroPage pages[] = {
    {"page1", IconId::AppIntroPage_1, IconId::AppIntroPage_1, Lang::appIntroTitle_1, Lang::appIntroText_1, true},
    {"page2", IconId::AppIntroPage_2_ru, IconId::AppIntroPage_2, Lang::appIntroTitle_2, Lang::appIntroText_2},
    {"page3", IconId::AppIntroPage_3_ru, IconId::AppIntroPage_3, Lang::appIntroTitle_3, Lang::appIntroText_3},
};
// Counted from the table, so a page added there moves the end along: three entries give 2.
constexpr int lastPage = int(std::size(pages)) - 1;

int sideMargin() { return Config::fingers(0.5); }
int bottomMargin() { return std::max(Config::fingers(0.4), homeMarkRoom()); }
int gap() { return Config::fingers(0.5); }
int pictureTop() { return Config::fingers(0.4); }

// Without a language model, as with any language but Russian, the picture is otherPicture.
IconId pictureOf(const IntroPage& page)
{
    const auto& model = LangManager::model();
    return model && model->getCurrentLanguageID() == QLatin1String("ru") ? page.picture : page.otherPicture;
}
}

void AppIntroScreen::createView()
{
    BaseScreen::createView();
    m_background = make<Picture>();
    m_selector = make<PageSelector>(currentDotColour, dotColour, 1);
    // The dots are known by the ids of the pages. onSlid selects by the same id, so the ids have
    // to differ from one another.
    QStringList ids;
    for (const IntroPage& page : pages)
        ids += QString::fromLatin1(page.id);
    m_selector->setData(ids);
    m_skip = makeButton(bind<&AppIntroScreen::finish>(this));
    m_next = makeButton(bind<&AppIntroScreen::onNext>(this));
    for (const auto& part : Nodes {m_background, m_selector, m_skip, m_next})
        _view->addChild(part);
}

std::shared_ptr<BitmapButton> AppIntroScreen::makeButton(const Callback<>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setDownScale(1);
    button->setDownTime(pressTime);
    button->setDownColor(AppTheme::BLACK);
    button->setDownAlpha(pressTint);
    button->tapCallback = bound(button.get(), [onTap] { onTap(); });
    return button;
}

void AppIntroScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("App intro");
    Stage::current()->setQuality(Quality::High);
}

void AppIntroScreen::drawView()
{
    const QSize size(_width, _height);
    // The exchange stores the new size and hands back the former one. A second call with the same
    // size ends here, so it can't cut off a slide that is under way.
    if (std::exchange(m_drawnSize, size) == size)
        return;
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, AppTheme::WHITE);
    UI::replaceBitmap(*m_background, drawIcon(IconId::AppIntroBack, _width, _height, true));
    // The order matters, for the layout grows from the bottom up: the dots stand above m_skip, and
    // drawPage puts its text above the dots.
    drawButtons();
    m_selector->setPosition(
        int((_width - m_selector->width()) / 2), int(m_skip->y() - Config::fingers(0.3) - m_selector->height()));
    // When the phone was turned, a page that slides in is there at once.
    if (m_isSliding)
        onSlid();
    // The old page was laid out for the old size, so it goes away with its tween and a new one is
    // drawn in place.
    if (m_current) {
        Tween::stop(m_current.get());
        m_current->removeFromParent();
    }
    m_current = drawPage(m_page);
    _view->addChild(m_current);
}

void AppIntroScreen::drawButtons()
{
    // Two buttons share the width with three margins: left, between and right. At a width of 640
    // and a margin of 40 each gets (640 - 120) / 2 = 260.
    const double half = (_width - 3 * sideMargin()) / 2.0;
    m_skip->setBitmapData(renderGuideButton(Lang::skip, false, half), true);
    const int y = int(_height - bottomMargin() - m_skip->height());
    m_skip->setPosition(sideMargin(), y);
    m_next->setY(y);
    // A turn of the phone on the last page comes through here too and must not bring the next
    // button back.
    if (m_page == lastPage) {
        drawStart();
        return;
    }
    m_next->setBitmapData(renderGuideButton(Lang::textNext, true, half), true);
    m_next->setX(_width - sideMargin() - m_next->width());
}

void AppIntroScreen::drawStart()
{
    // No width is given here, unlike for the pair of buttons, because this one stands alone in the
    // middle.
    m_next->setBitmapData(renderGuideButton(Lang::appIntroStart, true), true);
    m_next->setX(int((_width - m_next->width()) / 2));
}

// From the bottom up: what is left above the texts is the picture's.
std::shared_ptr<Sprite> AppIntroScreen::drawPage(int index) const
{
    const IntroPage& page = pages[index];
    const auto view = make<Sprite>();
    view->setTakesPointer(false);
    view->setChildrenTakePointer(false);
    // Centres a bitmap and stands it on the line given as bottom: with a bottom of 500 and a
    // height of 120 its y is 380. The part is returned because its y is the start for the one
    // above.
    const auto add = [&](const std::shared_ptr<ImageBitmapData>& bitmap, double bottom) {
        const auto part = make<Picture>(bitmap);
        part->setPosition(int((_width - part->width()) / 2), int(bottom - part->height()));
        view->addChild(part);
        return part;
    };
    const auto drawText = [this](const QString& text, double size) {
        return TextUtils::createTextFieldData({
            .text = text,
            .width = double(_width - 2 * Config::FINGER_SIZE()),
            .fontSize = size * Config::FINGER_SIZE(),
            .wordWrap = true,
            .textColor = AppTheme::BLACK,
            .isTransparent = true,
        });
    };
    const auto text = add(drawText(page.text, 0.3), m_selector->y() - gap());
    // The picture of the short rule is a square with the rule in its middle.
    const int ruleY = int(text->y()) - gap();
    // Half a finger lower than ruleY, so that the middle of the square falls on it: with a finger
    // of 80 the square reaches from ruleY - 40 to ruleY + 40.
    add(makeIcon(IconId::AppIntrotextDelimiter, Config::FINGER_SIZE(), Config::FINGER_SIZE()),
        ruleY + Config::FINGER_SIZE() / 2);
    const auto title = add(drawText(page.title.text().toUpper(), 0.46), ruleY - gap());

    // One pictureTop is kept free above the picture and one below it. With the title at 300 and a
    // pictureTop of 32 there is room for 236.
    const int room = int(title->y()) - 2 * pictureTop();
    // Long texts on a low screen can make room zero or negative; the icon is still asked for with
    // a height of at least 1, and the picture is hidden below.
    const auto picture = make<Picture>(drawIcon(pictureOf(page), _width, std::max(1, room)));
    // Dividing by 1 puts the picture at the right edge, by 2 in the middle: 640 wide with a
    // picture of 400 gives an x of 240 or 120.
    picture->setPosition(int((_width - picture->width()) / (page.isAtRight ? 1 : 2)), pictureTop());
    picture->setVisible(room >= Config::FINGER_SIZE()); // a smaller one looks like dirt
    view->addChild(picture);
    return view;
}

// --- From page to page ---

void AppIntroScreen::onNext()
{
    if (m_page == lastPage) {
        finish();
        return;
    }
    // Set before updateActivity, which reads it and turns the buttons off. A second tap during the
    // slide would overwrite m_former and leave its sprite on the screen.
    m_isSliding = true;
    updateActivity();
    // The new page is drawn with the raised index, while the old sprite moves to m_former and
    // stays visible until onSlid removes it.
    m_former = std::exchange(m_current, drawPage(++m_page));
    m_current->setX(_width);
    _view->addChild(m_current);
    Tween::to(m_former, {.time = slideTime, .x = -double(_width)});
    Tween::to(m_current, {.time = slideTime, .x = 0, .onEnd = bind<&AppIntroScreen::onSlid>(this)});
    // The buttons change just once, on the step to the last page.
    if (m_page != lastPage)
        return;
    Tween::to(m_skip, {.time = fadeTime, .alpha = 0.01}); // it can't be seen any more, but still be tapped
    // Fading out and, in showStart, fading in take 0.15 each, together the 0.3 of the slide, so
    // the new label is there about when the buttons work again.
    Tween::to(m_next, {.time = fadeTime, .alpha = 0, .onEnd = bind<&AppIntroScreen::showStart>(this)});
}

// Ends a slide, either from the tween or from drawView when the size changes. It needs a former
// page: m_former is dereferenced and then empty, so it must run once for each slide. The dot moves
// on here, not at the start of the slide.
void AppIntroScreen::onSlid()
{
    std::exchange(m_former, nullptr)->removeFromParent();
    m_selector->select(QString::fromLatin1(pages[m_page].id));
    m_isSliding = false;
    updateActivity();
}

void AppIntroScreen::showStart()
{
    // Called when the button has faded out, so the change of label and place isn't seen.
    drawStart();
    _view->addChild(m_next); // above Skip, which it may overlap
    Tween::to(m_next, {.time = fadeTime, .alpha = 1});
}

// Closes the intro first and then tells the chat input to attach a gift, whichever button was
// tapped.
void AppIntroScreen::finish()
{
    ServiceScreenManager::closeView();
    ChatInputAndroid::S_ATTACH.invoke(ChatInputAndroid::ATTACH_GIFT);
}

// --- Life ---

void AppIntroScreen::updateActivity() { setActive(_isActivated && !m_isSliding, m_skip, m_next); }

void AppIntroScreen::activateScreen()
{
    BaseScreen::activateScreen();
    // After the base class, because updateActivity reads _isActivated.
    updateActivity();
}

void AppIntroScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void AppIntroScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // Takes back the high quality that initScreen asked for.
    Stage::current()->setQuality(Quality::Low);
    for (const auto& part : {m_skip, m_next}) {
        // The fade of m_next ends in showStart, which would draw on a disposed button if the tween
        // went on.
        Tween::stop(part.get());
        part->dispose();
    }
    m_selector->dispose();
}
