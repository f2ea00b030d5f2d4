/*
 * Lets the user write a longer text on a dark cover over the whole stage. show() fades the cover
 * in, onOpened() then creates and focuses the field, and the buttons follow once the keyboard has
 * had time to come. Buttons and overlay handlers only report through the callback; hide() does the
 * closing. The open composer is known through one weak pointer, and a text left behind on a screen
 * is kept for the next show() on that screen.
 */
#include "gui/input/TextComposer.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/auth/OfSession.h"
#include "sys/overlays/Overlays.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "vo/screen/ScreenData.h"

namespace {
constexpr int okFrame = 16;
constexpr int cancelFrame = 19;
constexpr double fadeTime = 0.3;
constexpr double overlayAlpha = 0.9;
constexpr double buttonsDelay = 0.7; // until the keyboard has come
constexpr double relayoutDelay = 0.3;
constexpr int separatorHeight = 5;
constexpr int buttonSpacing = 10;
constexpr int buttonsWidth = 300; // beside the text
constexpr Rgb titleColour = 0x999999;
constexpr double titleSize = 36;
constexpr double smallestTitle = 14;

// Covers everything, so there is one at most.
std::weak_ptr<TextComposer>& openComposer()
{
    // Allocated once and never freed, so it stays usable while other statics are destroyed. The
    // weak pointer does not keep the composer alive.
    static auto* composer = new std::weak_ptr<TextComposer>;
    return *composer;
}

// A text left unsent and the screen it belongs to. The screen is held weakly, so a draft does not
// keep it alive, and once the screen is gone the draft matches nothing.
struct Unfinished {
    std::weak_ptr<ScreenData> screen {};
    QString text {};
};
constinit OfSession<Unfinished> unfinished;

bool isOpen() { return !openComposer().expired(); }

int margin() { return Config::DOUBLE_MARGIN(); }
int headerHeight() { return Config::FINGER_SIZE() + margin(); }
int footerHeight() { return Config::FINGER_SIZE(); }
// Always an even number: a FINGER_SIZE of 75 gives 26.25, rounded up to 27, so 54.
int buttonSize() { return 2 * int(std::ceil(0.35 * Config::FINGER_SIZE())); }

std::shared_ptr<Picture> stretched(const char* name, int height, Argb colour)
{
    return make<Picture>(make<ImageBitmapData>(QString::fromLatin1(name), 1, height, false, colour));
}
}

TextComposer::TextComposer() = default;

void TextComposer::construct()
{
    Overlay::construct();
    m_overlay = stretched("TextComposer.backgroundOverlay", 1, 0xFF000000);
    m_title = make<Picture>();
    m_separator = stretched("TextComposer.titleSeparator", separatorHeight, 0xFFFF0000);
    m_ok = makeButton(okFrame, "TextComposer.ok");
    m_ok->tapCallback = bind<&TextComposer::onOk>(this);
    m_ok->setOverflow(15, 5, 15, 15);
    m_cancel = makeButton(cancelFrame, "TextComposer.cancel");
    m_cancel->tapCallback = bind<&TextComposer::onCancel>(this);
    m_cancel->setOverflow(15, 15, 5, 15);
    for (const std::shared_ptr<Node>& part : {std::shared_ptr<Node>(m_overlay), std::shared_ptr<Node>(m_title),
             std::shared_ptr<Node>(m_separator), std::shared_ptr<Node>(m_ok), std::shared_ptr<Node>(m_cancel)})
        addChild(part);
}

std::shared_ptr<BitmapButton> TextComposer::makeButton(int frame, const char* name)
{
    auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->setBitmapData(UI::getIconByFrame(frame, buttonSize(), buttonSize(), QString::fromLatin1(name)));
    button->hide();
    return button;
}

// --- Opening and closing ---

void TextComposer::show(const Composed& callback, const QString& title, const QString& text)
{
    if (m_isDisposed)
        return;
    // show() may come while the composer is already open, so the previous field and its pending
    // steps go first.
    removeField();
    Stage::current()->addChild(shared(this));
    m_callback = callback;
    m_titleText = title;
    // A draft of this screen wins over the text passed in. Taking it also empties the store, so it
    // comes back once only.
    m_text = isUnfinished(m_screen) ? std::exchange(unfinished(), {}).text : text;
    m_ok->hide();
    m_cancel->hide();

    // A hide() may still be fading. Its end, onClosed(), would take the reopened composer off the
    // stage.
    for (const auto& part : {m_overlay, m_title, m_separator})
        Tween::stop(part.get());
    m_overlay->setVisible(true);
    m_overlay->setAlpha(0);
    // The field comes when this fade ends, 0.4 seconds after show(), and the buttons 0.7 seconds
    // later.
    Tween::to(m_overlay,
        {.time = fadeTime, .delay = 0.1, .alpha = overlayAlpha, .onEnd = bind<&TextComposer::onOpened>(this)});
    m_separator->setPosition(margin(), headerHeight());
    Tween::to(m_separator, {.time = fadeTime, .width = double(m_viewWidth - 2 * margin())});

    drawTitle();
    m_title->setAlpha(0);
    Tween::to(m_title, {.time = fadeTime, .delay = 0.4, .alpha = 1});

    openComposer() = shared(this);
    // The handlers are static and look the composer up when called, so the registration holds no
    // pointer to it.
    Overlays::set(
        Overlays::Composer, {.isOpen = &isOpen, .close = &TextComposer::cancelOpen, .leave = &TextComposer::leaveOpen});
    Overlays::S_COVER.invoke();
}

void TextComposer::drawTitle()
{
    UI::replaceBitmap(*m_title, renderTitle());
    // The title's bottom edge stands one margin above the separator, whatever its height.
    m_title->setPosition(margin(), headerHeight() - margin() - m_title->height());
}

std::shared_ptr<ImageBitmapData> TextComposer::renderTitle() const
{
    const auto field = make<TextField>();
    field->setAutoSize(AutoSize::Left);
    TextFormat format {.size = titleSize, .colour = titleColour, .bold = true};
    field->setFormat(format);
    field->setText(m_titleText);
    const double room = m_viewWidth - 2 * margin();
    // The size falls from 36 by one at a time until the title fits, but not below 14. A title
    // still too wide then is cut off at the right by the bitmap's width.
    while (field->width() > room && format.size > smallestTitle) {
        --format.size;
        field->setFormat(format);
    }
    const double width = std::min(field->width(), room);
    auto bitmap = make<ImageBitmapData>(QStringLiteral("TextComposer.textRenderer"), int(width), int(field->height()));
    bitmap->draw(*field);
    return bitmap;
}

void TextComposer::onOpened()
{
    // From here on place() may set the separator; before, that would disturb the tween that widens
    // it.
    m_isShown = true;
    m_field = make<TextField>();
    m_field->setMultiline(true);
    m_field->setWordWrap(true);
    m_field->setFormat(
        {.size = double(int(0.7 * Input::inputHeight() - 2 * Config::MARGIN())), .colour = AppTheme::WHITE});
    m_field->setEditing({
        .editable = true,
        .selectable = true,
        .maxChars = m_maxChars,
        .autoCorrect = true,
        .capitalSentences = true,
    });
    m_field->setText(m_text);
    addChild(m_field);
    m_field->onFocusIn().add(bind<&TextComposer::onFocusIn>(this));
    m_field->onFocusOut().add(bind<&TextComposer::onFocusOut>(this));
    Keyboard::S_HEIGHT.add(bind<&TextComposer::place>(this));
    place();
    // Puts the caret behind the text, so that typing continues it.
    m_field->select(int(m_text.size()), int(m_text.size()));
    if (Stage* onStage = stage())
        onStage->setFocus(m_field);
    Delayed::seconds(buttonsDelay, bind<&TextComposer::showButtons>(this));
}

void TextComposer::removeField()
{
    // Until its end, the opening would still bring the field.
    Tween::stop(m_overlay.get());
    Delayed::cancel(bind<&TextComposer::showButtons>(this));
    Delayed::cancel(bind<&TextComposer::place>(this));
    const auto field = std::exchange(m_field, nullptr);
    if (!field)
        return;
    Keyboard::S_HEIGHT.remove(bind<&TextComposer::place>(this));
    // The listeners go before the focus does. Otherwise onFocusOut() would run for a field on its
    // way out and schedule another place().
    field->onFocusIn().remove(bind<&TextComposer::onFocusIn>(this));
    field->onFocusOut().remove(bind<&TextComposer::onFocusOut>(this));
    if (field->hasFocus())
        Stage::current()->setFocus(nullptr);
    field->removeFromParent();
}

void TextComposer::showButtons()
{
    place();
    m_ok->show(fadeTime, 0.2);
    m_cancel->show(fadeTime);
    m_ok->activate();
    m_cancel->activate();
}

void TextComposer::cancelOpen()
{
    // Hands back the text the composer was opened with, not what was typed since. Without an open
    // composer nothing happens.
    if (const auto composer = openComposer().lock())
        composer->m_callback(false, composer->m_text);
}

// Needs an open composer. With a screen, the text is kept as that screen's draft and the callback
// gets false; without one there is nowhere to keep it, so the callback gets true, as after a tap
// on OK. Before the field exists, the opening text stands in for it.
void TextComposer::leaveOpen()
{
    const auto composer = openComposer().lock();
    if (composer->m_field)
        composer->m_field->settle();
    const QString text = composer->m_field ? composer->m_field->text() : composer->m_text;
    if (composer->m_screen)
        unfinished() = {composer->m_screen, text};
    composer->m_callback(!composer->m_screen, text);
}

bool TextComposer::isUnfinished(const std::shared_ptr<ScreenData>& screen)
{
    // The null check matters: an empty or expired weak pointer locks to null, which would equal a
    // null screen.
    return screen && unfinished().screen.lock() == screen;
}

void TextComposer::forgetOpen()
{
    // Another composer may have taken the place since. The test also keeps a dispose() after
    // hide() from raising S_COVER a second time.
    if (openComposer().lock().get() != this)
        return;
    openComposer().reset();
    Overlays::S_COVER.invoke();
}

void TextComposer::hide(bool ok)
{
    if (m_isDisposed)
        return;
    removeField();
    // isOpen() is false from here, while the cover is still fading.
    forgetOpen();
    m_ok->deactivate();
    m_cancel->deactivate();
    m_ok->hide(fadeTime, ok ? 0 : 0.1);
    m_cancel->hide(fadeTime, ok ? 0.1 : 0);

    // The cover waits until title and separator are gone, so the composer leaves the stage after
    // 0.6 seconds.
    Tween::to(
        m_overlay, {.time = fadeTime, .delay = fadeTime, .alpha = 0, .onEnd = bind<&TextComposer::onClosed>(this)});
    Tween::stop(m_separator.get());
    // Moving x to the right edge while the width shrinks to 0 makes the line collapse to the
    // right.
    Tween::to(m_separator, {.time = fadeTime, .x = double(m_viewWidth - margin()), .width = 0});
    Tween::stop(m_title.get());
    Tween::to(m_title, {.time = fadeTime, .alpha = 0});
    m_isShown = false;
}

void TextComposer::onClosed() { removeFromParent(); }

void TextComposer::dispose()
{
    if (m_isDisposed)
        return;
    // Set first, so that a place() or hide() called during the teardown returns at once.
    m_isDisposed = true;
    removeField();
    forgetOpen();
    m_callback = nullptr;
    m_ok->dispose();
    m_cancel->dispose();
    for (const auto& part : {m_overlay, m_title, m_separator}) {
        Tween::stop(part.get());
        UI::destroy(part);
    }
    removeFromParent();
}

void TextComposer::setMaxChars(int count)
{
    m_maxChars = count;
    if (!m_field)
        return;
    // The other editing options are read back and kept. Without a field the count waits in
    // m_maxChars for onOpened().
    TextField::Editing editing = m_field->editing();
    editing.maxChars = count;
    m_field->setEditing(editing);
}

// --- Layout ---

void TextComposer::layOut(QSize stage)
{
    m_viewWidth = std::max(1, stage.width());
    m_viewHeight = std::max(1, stage.height());
    // The title's size depends on the width, so it has to be rendered anew.
    if (isOpen())
        drawTitle();
    place();
}

int TextComposer::keyboardHeight() const
{
    const int open = m_field && m_field->hasFocus() ? Stage::current()->keyboardHeight() : 0;
    if (!Config::PLATFORM_APPLE())
        return open;
    // On Apple platforms room for a usual keyboard is kept as soon as the field has the focus,
    // even before a height is reported. With a FINGER_SIZE of 80 and a bottom offset of 20 that is
    // 360 + 42 = 402; a reported 350 changes nothing, 420 wins. Without focus 42 remain.
    const double usual = m_field && m_field->hasFocus() ? 4.5 * Config::FINGER_SIZE() : 0;
    return std::max(open, int(usual + 2.1 * Config::APPLE_BOTTOM_OFFSET()));
}

double TextComposer::freeHeight() const
{
    // In the horizontal layout the buttons stand beside the text and take no height. Otherwise,
    // with a finger of 80, a margin of 20, a view 1000 high and a keyboard of 350, the text gets
    // 1000 - 100 - 20 - 350 - 100 = 430.
    const int below = horizontalLayout() ? 0 : footerHeight() + margin();
    return std::max(1, m_viewHeight - headerHeight() - margin() - keyboardHeight() - below);
}

void TextComposer::place()
{
    if (m_isDisposed)
        return;
    m_overlay->setWidth(m_viewWidth);
    m_overlay->setHeight(m_viewHeight);
    if (m_isShown) {
        m_separator->setPosition(margin(), headerHeight());
        m_separator->setWidth(m_viewWidth - 2 * margin());
    }
    if (m_field) {
        m_field->setPosition(margin(), headerHeight() + margin());
        m_field->setWidth(m_viewWidth - 2 * margin() - (horizontalLayout() ? buttonsWidth : 0));
        m_field->setHeight(freeHeight());
    }
    // One margin below the field when the buttons stand under it: with a header of 100, a margin
    // of 20 and a free height of 430, the field ends at 550 and the buttons start at 570.
    const double y = headerHeight() + 2 * margin() + (horizontalLayout() ? 0 : freeHeight());
    m_ok->setPosition(m_viewWidth - buttonSize() - margin(), y);
    m_cancel->setPosition(m_ok->x() - buttonSize() - buttonSpacing, y);
}

void TextComposer::placeSoon()
{
    // Calls in quick succession, such as a focus lost and regained, end in one layout, 0.3 seconds
    // after the last.
    Delayed::cancel(bind<&TextComposer::place>(this));
    Delayed::seconds(relayoutDelay, bind<&TextComposer::place>(this));
}

// --- What the user does ---

void TextComposer::onFocusIn() { placeSoon(); }

void TextComposer::onFocusOut()
{
    // The keyboard stays while a button is tapped.
    const QPointF pointer = Stage::current()->pointer();
    // A tap on a button takes the focus from the field before the button reports it. Giving the
    // focus straight back keeps the layout from jumping under the finger.
    const auto isOver = [&](const auto& button) { return button->containsCords(pointer.x(), pointer.y()); };
    if (!Config::PLATFORM_ANDROID() && (isOver(m_ok) || isOver(m_cancel)))
        Stage::current()->setFocus(m_field);
    placeSoon();
}

void TextComposer::onOk() { m_callback(true, m_field->text()); }

// Passes on what was typed, unlike cancelOpen(). The composer stays up until hide() is called.
void TextComposer::onCancel() { m_callback(false, m_field->text()); }
