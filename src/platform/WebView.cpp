/*
 * Shows a web page as a sprite, while a WebProgram loads and draws it. Input and size go out as
 * orders; onEvent() turns the answers into calls of the listeners, texts and the state of the
 * keyboard. begin() starts the program when there is none and end() drops it, so the code in
 * between checks for it before it sends. Pictures come apart from the events, and onPicture()
 * raises a version so that the view is painted again. A timer holds the view on its box of the
 * stage.
 */
#include "platform/WebView.h"

#include "platform/Application.h"
#include "platform/Canvas.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Timer.h"
#include "platform/WebProgram.h"
#include "sys/echo/echo.h"
#include "utils/Urls.h"

#include <QInputMethodEvent>
#include <QJsonArray>
#include <QKeyEvent>

namespace {
constexpr double standardDensity = 160; // dots per inch of a screen on which a page is shown as large as it says
constexpr double noticeSize = 16;
constexpr Rgb noticeColour = 0x777777;

// Never below 1: a density of 320 gives 2, one of 96 gives 1 and not 0.6.
double zoom() { return std::max(1.0, Device::facts().density / standardDensity); }

// Has the stage's focus while the user is busy with the page. The phone's keyboard opens when the page has a caret.
class PageKeys : public TextField {
public:
    Callback<int, int, QString> onKey {};

    void keyPressed(int qtKey, int modifiers, const QString& text) override
    {
        // The back key is not passed on to the page.
        if (qtKey != Qt::Key_Back)
            onKey(qtKey, modifiers, text);
    }
    void compose(const QInputMethodEvent& event) override
    {
        // Text still being composed is not sent. The finished text goes out with key 0 and no
        // modifiers.
        if (!event.commitString().isEmpty())
            onKey(0, 0, event.commitString());
    }
};
}

struct WebView::Data {
    Listeners<Change&> changing {};
    Listeners<> changed {};
    Listeners<> loaded {};
    Listeners<QString> failed {};

    std::shared_ptr<WebProgram> program {};
    // In coordinates of the stage, not of the parent.
    QRectF box {};
    QString location {};
    std::vector<SeenText> texts {};
    // Raised with each new picture or list of texts; contentVersion() mixes it in.
    quint64 version = 0;
    std::shared_ptr<PageKeys> keys {};
    std::shared_ptr<TextField> notice {};
    Timer following {1, true}; // at each tick: the app keeps the stage's frame event to itself
};

WebView::WebView()
    : m_data(std::make_unique<Data>())
{
}

WebView::~WebView() = default;

Listeners<WebView::Change&>& WebView::onChanging() { return m_data->changing; }
Listeners<>& WebView::onChanged() { return m_data->changed; }
Listeners<>& WebView::onLoaded() { return m_data->loaded; }
Listeners<QString>& WebView::onFailed() { return m_data->failed; }
QString WebView::location() const { return m_data->location; }

void WebView::construct()
{
    m_data->keys = make<PageKeys>();
    // Works on m_data->keys, so it can't come before that field is made.
    setTyping(false);
    m_data->keys->setVisible(false);
    m_data->keys->onKey = bind<&WebView::onKey>(this);
    addChild(m_data->keys);
    m_data->notice = make<TextField>();
    m_data->notice->setFormat({.size = noticeSize * zoom(), .colour = noticeColour, .align = Align::Center});
    m_data->notice->setWordWrap(true);
    m_data->notice->setTakesPointer(false);
    addChild(m_data->notice);

    addPointer(PointerKind::Down, bind<&WebView::onPress>(this));
    addPointer(PointerKind::Wheel, bind<&WebView::onWheel>(this));
    onAddedToStage().add(bind<&WebView::onAdded>(this));
    onRemovedFromStage().add(bind<&WebView::onRemoved>(this));
}

// --- Its life ---

void WebView::begin()
{
    // An old notice goes away even if the program is already running.
    m_data->notice->setText({});
    if (m_data->program)
        return;
    m_data->program = make<WebProgram>();
    // The callbacks are set before the start, so that even an early end is heard.
    m_data->program->onEvent = bind<&WebView::onEvent>(this);
    m_data->program->onPicture = bind<&WebView::onPicture>(this);
    m_data->program->onEnded = bind<&WebView::onEnded>(this);
    m_data->program->start();
    // An earlier setBox() had no program to tell, so the size is sent now.
    sendSize();
}

void WebView::load(const QString& url)
{
    // Checked before begin(): a refused address starts no program and leaves a running one alone.
    if (!Urls::isWeb(url))
        return fail("This is no web address");
    begin();
    m_data->program->order({{"order", "load"}, {"url", url}});
}

void WebView::loadText(const QString& html)
{
    begin();
    m_data->program->order({{"order", "show"}, {"html", html}});
}

void WebView::close()
{
    end();
    // A report that fail() has put off is taken back, so that it does not come after the closing.
    Delayed::cancel(bind<&WebView::reportNotice>(this));
    m_data->notice->setText({});
    removeFromParent();
}

void WebView::end()
{
    // The member is emptied before the stop, so the view already counts as without a program. A
    // later load() starts a new one.
    if (const auto program = std::exchange(m_data->program, nullptr))
        program->stop();
    m_data->texts.clear();
    m_data->location.clear();
    setTyping(false);
    if (m_data->keys->hasFocus())
        Stage::current()->setFocus(nullptr);
    // Nothing has been drawn here. The call raises the version, so that the last picture goes from
    // the screen.
    onPicture();
}

void WebView::onEnded()
{
    end();
    fail("Web pages can't be shown here");
}

// The user sees the reason at once, but the listeners hear of it through reportNotice() and not
// within the caller's load().
void WebView::fail(const QString& reason)
{
    m_data->notice->setText(reason);
    Delayed::frames(1, bind<&WebView::reportNotice>(this));
}

void WebView::reportNotice() { reportFailure(m_data->notice->text()); }

// A failure that the page itself reports comes here straight from onEvent() and puts up no notice.
void WebView::reportFailure(const QString& reason)
{
    echo("WebView", "fail", reason, true);
    m_data->failed.call(reason);
}

// --- Its place ---

void WebView::setBox(const QRectF& box)
{
    m_data->box = box;
    graphics().clear();
    graphics().fillRect(0, 0, box.width(), box.height(), 0xFFFFFF);
    m_data->notice->setWidth(box.width());
    m_data->notice->setY(box.height() / 3);
    stayInPlace();
    sendSize();
}

void WebView::sendSize()
{
    // Rounded to whole pixels: 100.6 by 50.4 becomes 101 by 50. An empty box is not sent, and the
    // next setBox() tries again.
    const QSize size = m_data->box.size().toSize();
    if (m_data->program && !size.isEmpty())
        m_data->program->order(
            {{"order", "resize"}, {"width", size.width()}, {"height", size.height()}, {"zoom", zoom()}});
}

void WebView::onAdded()
{
    m_data->following.setCallback(bind<&WebView::stayInPlace>(this));
    m_data->following.start();
    stayInPlace();
}

void WebView::onRemoved()
{
    m_data->following.stop();
    // The view may go while a finger is down. Its handlers sit on the stage and would otherwise
    // stay there.
    followFinger(false);
}

// The box is one of the stage, also while the parent slides in.
void WebView::stayInPlace()
{
    // The position is one within the parent, so the place is converted: for a parent merely
    // shifted by 100, a box at x = 300 gives 200.
    const QPointF place = parent() ? parent()->fromStage(m_data->box.topLeft()) : m_data->box.topLeft();
    setPosition(place.x(), place.y());
}

// --- What the page says ---

void WebView::onEvent(const QJsonObject& event)
{
    // An event with an unknown name is passed over.
    const QString name = event["event"].toString();
    if (name == QLatin1String("changing")) {
        onChangeWanted(event["url"].toString());
    } else if (name == QLatin1String("changed")) {
        m_data->location = event["url"].toString();
        m_data->changed.call();
    } else if (name == QLatin1String("loaded")) {
        m_data->loaded.call();
    } else if (name == QLatin1String("failed")) {
        reportFailure(event["reason"].toString());
    } else if (name == QLatin1String("typing")) {
        setTyping(event["on"].toBool());
    } else if (name == QLatin1String("copied")) {
        Application::copyToClipboard(event["text"].toString());
    } else if (name == QLatin1String("texts")) {
        setTexts(event["texts"].toArray());
    }
}

// Listeners may refuse the change. A web address that is not refused is allowed; another kind of
// address is handed to openLink() and the page is told no. A refused one is not opened anywhere.
void WebView::onChangeWanted(const QString& url)
{
    Change change {.url = url};
    m_data->changing.call(change);
    if (!change.refused && !Urls::isWeb(url))
        Application::openLink(url);
    // Looked at again, because a listener may have closed the view in the meantime.
    if (m_data->program)
        m_data->program->order({{"order", "go"}, {"allowed", !change.refused && Urls::isWeb(url)}});
}

void WebView::setTexts(const QJsonArray& texts)
{
    m_data->texts.clear();
    for (const QJsonValue& text : texts) {
        // Each entry is an array of text, x, y, width and height. A number that is missing counts
        // as 0.
        const QRectF box(text[1].toDouble(), text[2].toDouble(), text[3].toDouble(), text[4].toDouble());
        m_data->texts.push_back({text[0].toString(), box, box});
    }
    onPicture();
}

// Also called for new texts and after end(), whenever what paint() shows has changed.
void WebView::onPicture()
{
    ++m_data->version;
    changed();
}

void WebView::paint(Canvas& canvas) const
{
    Sprite::paint(canvas);
    // Until the first picture is there, only the sprite's own drawing is seen, with the white box
    // from setBox().
    if (!m_data->program || !m_data->program->picture())
        return;
    canvas.drawPixels(*m_data->program->picture(), false);
    for (const SeenText& text : m_data->texts)
        canvas.addText(text);
}

// The shift comes before the xor, so this version counts in the upper 32 bits and leaves the lower
// ones to the sprite. A version of 3 adds 3 times 2 to the power of 32.
quint64 WebView::contentVersion() const { return Sprite::contentVersion() ^ m_data->version << 32; }

// --- What the user does ---

void WebView::point(const char* what, const PointerEvent& event)
{
    // The view's top left is that of the page, so its own coordinates are those the program needs.
    const QPointF at = fromStage(event.stage);
    if (m_data->program)
        m_data->program->order({{"order", what}, {"x", at.x()}, {"y", at.y()}, {"lines", event.delta}});
}

void WebView::onPress(PointerEvent& event)
{
    // The app's own screen does not hear of it.
    event.stop();
    stage()->setFocus(m_data->keys);
    // Moves and the release are heard on the stage, so a finger that leaves the box is followed
    // until it lifts.
    followFinger(true);
    point("press", event);
}

// Adding and removing go through the same lambda, so that both name the same kinds, handlers and
// flag. A difference would leave a handler behind.
void WebView::followFinger(bool follow)
{
    Stage& stage = *Stage::current();
    const auto listen = [&stage, follow](PointerKind kind, const PointerHandler& handler) {
        follow ? stage.addPointer(kind, handler, true) : stage.removePointer(kind, handler, true);
    };
    listen(PointerKind::Move, bind<&WebView::onMove>(this));
    listen(PointerKind::Up, bind<&WebView::onRelease>(this));
}

void WebView::onMove(PointerEvent& event)
{
    event.stop();
    point("move", event);
}

void WebView::onRelease(PointerEvent& event)
{
    event.stop();
    followFinger(false);
    // The page can't be told that the finger was taken away. One that has gone far does not tap, though.
    if (event.isTaken) {
        // One inch to the right, as the density is in dots per inch: at 320 a finger at x = 100 is
        // moved to 420 before the release.
        event.stage.rx() += Device::facts().density;
        point("move", event);
    }
    point("release", event);
}

void WebView::onWheel(PointerEvent& event)
{
    event.stop();
    point("wheel", event);
}

// The field stays editable either way and can hold the focus for keys; just the system's keyboard
// depends on the page's caret.
void WebView::setTyping(bool typing) { m_data->keys->setEditing({.editable = true, .systemKeyboard = typing}); }

void WebView::onKey(int key, int modifiers, const QString& text)
{
    if (!m_data->program)
        return;
    // The clipboard's text goes along only with the platform's paste shortcut, so other keys don't
    // hand it to the page.
    QJsonObject order {{"order", "type"}, {"key", key}, {"modifiers", modifiers}, {"text", text}};
    // The program has a clipboard of its own.
    if (QKeyEvent(QEvent::KeyPress, key, Qt::KeyboardModifiers(modifiers)).matches(QKeySequence::Paste))
        order["clipboard"] = Application::clipboardText();
    m_data->program->order(order);
}
