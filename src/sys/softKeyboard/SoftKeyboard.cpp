/*
 * Slides a keypad up from the bottom of the stage and types into the text field of one input, from
 * taps, real keys and the clipboard. One keypad exists at a time, held by instance() from
 * openKeyboard() until end(). Its step runs from Opening to Open to Closing, and signals tell the
 * visible height on the way. Each key passes through send(), which changes the field first and
 * then invokes S_KEY. Listeners may close the keypad from within a signal, so the code checks the
 * step again after telling them.
 */
#include "sys/softKeyboard/SoftKeyboard.h"

#include "Config.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Tween.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/softKeyboard/KeypadLayout.h"
#include "utils/Convert.h"
#include "utils/digitsOf.h"

#include <QRegularExpression>

#include <cmath>

constinit Signal<SoftKeyboard::Key> SoftKeyboard::S_KEY {"SoftKeyboard.S_KEY"};
constinit Signal<int> SoftKeyboard::S_OPENING {"SoftKeyboard.S_OPENING"};
constinit Signal<int> SoftKeyboard::S_OPENED {"SoftKeyboard.S_OPENED"};
constinit Signal<int> SoftKeyboard::S_CLOSING {"SoftKeyboard.S_CLOSING"};
constinit Signal<> SoftKeyboard::S_CLOSED {"SoftKeyboard.S_CLOSED"};

namespace {
constexpr double slideInTime = 0.2;
constexpr int slideOutFrames = 12;
constexpr int controlWithV = 22; // the letter's place in the alphabet
constexpr int blinkFrames = 20;
constexpr Rgb carretColour = 0xFF0000;
constexpr double carretWidth = 2;
constexpr double highlightAlpha = 0.2;
constexpr QLatin1String plusInDigits("00");

// A held backspace deletes again after these milliseconds, the last one over and over.
constexpr qint64 repeatTimes[] = {1000, 100, 70};

// One bitmap for all keypads, stretched over the pressed key.
const std::shared_ptr<ImageBitmapData>& highlightBox()
{
    static auto* box
        = new auto(make<ImageBitmapData>(QStringLiteral("SoftKeyboard.highlightBox"), 2, 2, false, 0xFF000000, true));
    return *box;
}

// Half of Europe writes amounts with a comma, and its number blocks have no point. Other keyboards have digits of their
// own.
QString keyTextOf(const QString& typed)
{
    if (typed == u"," || typed == u"\u066B")
        return QStringLiteral(".");
    // Digits of another script become those on the keys; a text for which digitsOf() finds none
    // stays as it is and then matches no key.
    const QString digit = digitsOf(typed);
    return digit.isEmpty() ? typed : digit;
}

bool isAmount(const SoftKeyboardInput& input) { return input.getMode() == QLatin1String("digitdecimal"); }

// A phone number takes no notice of a selection.
bool hasSelection(const SoftKeyboardInput& input, const TextField& field)
{
    // Both "digit" and "digitdecimal" pass the test; in other modes typing goes to the caret even
    // while text is selected.
    return input.getMode().startsWith(QLatin1String("digit")) && field.selectionBegin() != field.selectionEnd();
}

// One number and nothing else. Half of the world writes 1250 as "1,250", the other half as "1.250": neither is 1.25.
QString keysFor(QString text, bool isAmount)
{
    static const QRegularExpression blanks(R"(\h)");
    static const QRegularExpression amount(R"(\A(?=.*\d)\d*([.,]\d{0,2})?\z)");
    static const QRegularExpression phone(R"(\A\+?(?=.*\d)[\d()-]+\z)");
    static const QRegularExpression signs("[()-]");
    // Blanks go before the match, so "1 250,50" is read as "1250,50" and gives "1250.50". The
    // pattern \h also takes the no-break spaces that often group digits.
    text = text.trimmed().remove(blanks);
    if (!(isAmount ? amount : phone).match(text).hasMatch())
        return {};
    // The plus becomes two zeros and the signs go: "+1 (23) 4-5" gives "0012345".
    return isAmount ? text.replace(u',', u'.') : text.replace(u'+', plusInDigits).remove(signs);
}

std::shared_ptr<SoftKeyboard>& instance()
{
    static auto* keypad = new std::shared_ptr<SoftKeyboard>;
    return *keypad;
}
}

int SoftKeyboard::height() { return contentHeight() + Config::APPLE_BOTTOM_OFFSET(); }

// The part with keys; height() adds the strip below it, which stays empty.
int SoftKeyboard::contentHeight() { return 4 * Config::FINGER_SIZE(); }

std::shared_ptr<SoftKeyboard> SoftKeyboard::getInstance() { return instance(); }

void SoftKeyboard::openKeyboard(const std::shared_ptr<SoftKeyboardInput>& input)
{
    const auto field = input ? input->getTextField() : nullptr;
    const auto stage = field ? shared(field->stage()) : nullptr;
    // A keypad that is still sliding out counts as well: until end() has run, a new one is not
    // opened.
    if (!stage || instance())
        return;
    // Stored before open(), so that listeners of S_OPENING already find the keypad through
    // getInstance().
    instance() = make<SoftKeyboard>(stage, input);
    instance()->open();
}

void SoftKeyboard::closeKeyboard()
{
    // The copy of the pointer keeps the keypad alive until close() has returned.
    if (const auto keypad = instance())
        keypad->close();
}

SoftKeyboard::SoftKeyboard(std::shared_ptr<Stage> stage, const std::shared_ptr<SoftKeyboardInput>& input)
    : m_stage(std::move(stage))
    , m_input(input)
    , m_field(input->getTextField())
{
}

void SoftKeyboard::open()
{
    NativeExtensionController::S_ORIENTATION_CHANGE.add(bind<&SoftKeyboard::onTurned>(this));
    m_stage->onResize().add(bind<&SoftKeyboard::onTurned>(this));
    m_stage->onKeyDown().add(bind<&SoftKeyboard::onRealKey>(this));

    // The caller still holds the input here. Later on m_input may have expired, so the other
    // methods test the lock.
    makeKeys(m_input.lock()->getMode());
    m_view = make<Sprite>();
    m_view->setY(m_stage->height() - height());
    m_keys = make<Picture>(m_bitmap);
    // One pixel below the view's bottom edge, so the slide starts with a visible height of 0.
    m_keys->setY(height() + 1);
    m_view->addChild(m_keys);
    m_highlight = make<Picture>(highlightBox());
    m_highlight->setAlpha(highlightAlpha);
    m_highlight->setVisible(false);
    // The highlight lies over the keys and must not catch the taps meant for them.
    m_highlight->setTakesPointer(false);
    m_view->addChild(m_highlight);
    m_stage->addChild(m_view);

    TextField::Editing editing = m_field->editing();
    editing.selectable = true;
    m_field->setEditing(editing);
    m_field->setTakesPointer(true);

    // Tells the height 0 at once. A listener may close the keypad right here, and then the slide
    // in must not start over the slide out.
    onOpeningStep();
    if (m_step == Step::Opening)
        Tween::to(m_keys,
            {.time = slideInTime,
                .y = 0,
                .onStep = bind<&SoftKeyboard::onOpeningStep>(this),
                .onEnd = bind<&SoftKeyboard::onOpened>(this)});
}

void SoftKeyboard::makeKeys(const QString& mode)
{
    m_bitmap
        = make<ImageBitmapData>(QStringLiteral("keyboard keymap"), int(m_stage->width()), height(), false, 0xFFFFFFFF);
    const std::vector<KeypadLayout::Row> rows = KeypadLayout::rowsOf(mode);
    // With a finger size of 100 the keys share 400 pixels: four rows get 100 each, the five of an
    // amount 80. Whole numbers are used, so a few pixels may be left over at the right and below.
    const QSize size(int(m_stage->width()) / int(rows[0].size()), contentHeight() / int(rows.size()));
    SoftKeyboardFlatButton button;
    for (std::size_t row = 0; row < rows.size(); ++row) {
        for (std::size_t column = 0; column < rows[row].size(); ++column) {
            const KeypadLayout::Key& key = rows[row][column];
            const QRect box(QPoint(int(column) * size.width(), int(row) * size.height()), size);
            button.draw(*m_bitmap, box, KeypadLayout::faceOf(key));
            // ZERO matters for the look alone. When pressed it is sent as the text "0" with code
            // 0, so insert() and keyFor() treat it like the other digits.
            const bool isText = key.code == 0 || key.code == ZERO;
            m_placed.push_back({box, {isText ? 0 : key.code, isText ? QString::fromLatin1(key.text) : QString()}});
        }
    }
}

// For a height of 400 and keys at y 150.4 this gives 250. The clamp hides the extra pixel of the
// starting place.
int SoftKeyboard::visibleHeight() const { return std::clamp(int(std::lround(height() - m_keys->y())), 0, height()); }

void SoftKeyboard::onOpeningStep() { S_OPENING.invoke(visibleHeight()); }

void SoftKeyboard::onOpened()
{
    // The step changes first, since updateCarretIndex() does nothing in another one.
    m_step = Step::Open;
    m_isShowed = true;
    // A real key may have stopped the slide halfway, so the keys are put in their final place
    // here.
    m_keys->setY(0);
    updateCarretIndex();
    PointerManager::addDown(m_view.get(), bind<&SoftKeyboard::onDown>(this));
    m_view->addPointer(PointerKind::TouchBegin, bind<&SoftKeyboard::onTouch>(this));
    // On the stage, since the finger may have left the keypad before it is lifted.
    m_stage->addPointer(PointerKind::TouchEnd, bind<&SoftKeyboard::onTouchEnd>(this));
    S_OPENED.invoke(height());
}

void SoftKeyboard::stopListening()
{
    letGo();
    NativeExtensionController::S_ORIENTATION_CHANGE.remove(bind<&SoftKeyboard::onTurned>(this));
    m_stage->onResize().remove(bind<&SoftKeyboard::onTurned>(this));
    m_stage->onKeyDown().remove(bind<&SoftKeyboard::onRealKey>(this));
    PointerManager::removeDown(m_view.get(), bind<&SoftKeyboard::onDown>(this));
    m_view->removePointer(PointerKind::TouchBegin, bind<&SoftKeyboard::onTouch>(this));
    m_stage->removePointer(PointerKind::TouchEnd, bind<&SoftKeyboard::onTouchEnd>(this));
    removeCarret();
    // Stops a slide in that is still running, before close() starts the one out or end() takes the
    // view away.
    Tween::stop(m_keys.get());
}

void SoftKeyboard::close()
{
    // A second call must not start the slide out again.
    if (m_step == Step::Closing)
        return;
    stopListening();
    m_step = Step::Closing;
    Tween::to(m_keys,
        {.time = slideOutFrames,
            .inFrames = true,
            .y = height(),
            .onStep = bind<&SoftKeyboard::onClosingStep>(this),
            .onEnd = bind<&SoftKeyboard::end>(this)});
}

void SoftKeyboard::onClosingStep() { S_CLOSING.invoke(visibleHeight()); }

void SoftKeyboard::onTurned()
{
    // The keys were made for the old width, so the keypad goes at once, without a slide. While it
    // is sliding out a turn is no longer heard, and the slide ends by itself.
    stopListening();
    end();
}

void SoftKeyboard::end()
{
    m_field.reset();
    m_placed.clear();
    m_view->removeFromParent();
    m_bitmap->dispose();
    // This may release the last owner of the keypad, so no member is used from here on. The
    // instance is empty before S_CLOSED is told, and a listener can open the next keypad.
    instance().reset();
    S_CLOSED.invoke();
}

// Quick thumbs overlap. The pointer's own finger is pressed a moment later.
void SoftKeyboard::onTouch(PointerEvent& event)
{
    // With no pointer finger known, value_or() gives the finger of the event itself, and the press
    // is left to onDown() through PointerManager.
    if (m_stage->pointerFinger().value_or(event.touchId) != event.touchId)
        onDown(event);
}

void SoftKeyboard::onTouchEnd(PointerEvent& event)
{
    if (event.touchId == m_finger)
        letGo();
}

void SoftKeyboard::onDown(PointerEvent& event)
{
    // The newest finger takes over. With one thumb on 4 and then the other on 5, lifting the first
    // changes nothing, and lifting the second lets go.
    m_finger = event.touchId;
    const QPointF point = m_view->fromStage(event.stage);
    const QPoint pixel(int(point.x()), int(point.y()));
    const auto placed = std::find_if(
        m_placed.begin(), m_placed.end(), [pixel](const PlacedKey& key) { return key.box.contains(pixel); });
    // Ends the highlight and the repeating of the key before, also when the new tap hits no key.
    letGo();
    if (placed != m_placed.end())
        press(*placed);
}

void SoftKeyboard::press(const PlacedKey& placed)
{
    if (!placed.isBlank()) {
        m_highlight->setPosition(placed.box.x(), placed.box.y());
        m_highlight->setWidth(placed.box.width());
        m_highlight->setHeight(placed.box.height());
        m_highlight->setVisible(true);
    }
    // A copy, which stays valid should m_placed be cleared while the key is being sent.
    const Key key = placed.key;
    if (key.code == BACKSPACE) {
        m_repeats = 0;
        // The timer is set before send(), so that a listener who closes the keypad also cancels it
        // through letGo().
        m_repeatTime = Clock::now() + repeatTimes[0];
        Delayed::seconds(double(repeatTimes[0]) / 1000, bind<&SoftKeyboard::onHeld>(this));
    }
    send(key);
}

void SoftKeyboard::letGo()
{
    m_highlight->setVisible(false);
    Delayed::cancel(bind<&SoftKeyboard::onHeld>(this));
}

void SoftKeyboard::onHeld()
{
    // From the press on, so that frames do not add up to a slower beat.
    m_repeats = std::min(m_repeats + 1, int(std::size(repeatTimes)) - 1);
    // Pressed at 0, the key repeats at 1000, 1100, 1170, 1240 and so on. The delay is measured
    // from now to that time, so a late frame shortens the next wait. As in press(), the timer
    // comes before send().
    m_repeatTime += repeatTimes[m_repeats];
    Delayed::seconds(double(m_repeatTime - Clock::now()) / 1000, bind<&SoftKeyboard::onHeld>(this));
    send({.code = BACKSPACE});
}

void SoftKeyboard::onRealKey(KeyEvent& event)
{
    const PlacedKey* placed = keyFor(event);
    const bool pastes = event.code == controlWithV;
    const bool isPlus = event.text == u"+" && takesPlus();
    if (placed || pastes || isPlus) {
        // Who types that fast need not wait for the slide.
        if (m_step == Step::Opening) {
            // The slide must stop before onOpened(), or its end would call onOpened() a second
            // time.
            Tween::stop(m_keys.get());
            onOpened();
        }
        // A paste or a plus may come without a placed key, so these go first and the last branch
        // always has one. The step is asked again there because listeners of S_OPENED may have
        // closed the keypad.
        if (pastes)
            paste();
        else if (isPlus)
            sendAll(plusInDigits);
        else if (m_step == Step::Open)
            send(placed->key);
    }
    // Nothing else can be typed into these fields.
    if (placed || (!event.text.isEmpty() && event.text[0] >= QLatin1Char(' ')))
        event.preventDefault();
}

const SoftKeyboard::PlacedKey* SoftKeyboard::keyFor(const KeyEvent& event) const
{
    // Backspace and enter are found by their code, everything else by its text with code 0. A key
    // that this mode lacks, such as the point in "digit", gives null.
    const int code = event.code == KeyEvent::backspace ? BACKSPACE : event.code == KeyEvent::enter ? DONE : 0;
    const QString text = keyTextOf(event.text);
    const auto found = std::find_if(m_placed.begin(), m_placed.end(), [&](const PlacedKey& placed) {
        return !placed.isBlank() && placed.key.code == code && (code != 0 || placed.key.text == text);
    });
    return found == m_placed.end() ? nullptr : &*found;
}

// Before a calling code, which begins the number; no key says it.
bool SoftKeyboard::takesPlus() const
{
    const auto input = m_input.lock();
    if (!input || isAmount(*input))
        return false;
    const int size = int(m_field->text().size());
    // The plus is taken in an empty field, or where the selection covers the whole text and is
    // about to be replaced.
    return size == 0 || (hasSelection(*input, *m_field) && m_field->selectionEnd() - m_field->selectionBegin() == size);
}

void SoftKeyboard::paste()
{
    const auto input = m_input.lock();
    // The input may handle the paste itself and return true. Otherwise the clipboard is typed key
    // by key, and text that is not one plain number gives no keys at all.
    if (m_step == Step::Open && input && !input->paste())
        sendAll(keysFor(Application::clipboardText(), isAmount(*input)));
}

void SoftKeyboard::sendAll(const QString& keys)
{
    // The step is tested for each key, as a listener of S_KEY may close the keypad in the middle.
    for (const QChar key : keys)
        if (m_step == Step::Open)
            send({.text = key});
}

void SoftKeyboard::send(const Key& key)
{
    if (key.code == BACKSPACE)
        deleteBack();
    else if (key.code == 0)
        insert(key.text);
    // Told after the change, so listeners read the new text. It is told also when insert() refused
    // the key.
    S_KEY.invoke(key);
}

void SoftKeyboard::insert(const QString& text)
{
    const auto input = m_input.lock();
    if (!m_field || !input || text.isEmpty())
        return;
    const QString now = m_field->text();
    // The text may have become shorter since the caret was last set.
    const int carret = std::min(m_carretIndex, int(now.size()));
    const bool replaces = hasSelection(*input, *m_field);
    const int start = replaces ? m_field->selectionBegin() : carret;
    const int end = replaces ? m_field->selectionEnd() : carret;
    const QString before = now.left(start);
    const QString after = now.mid(end);
    const bool isPoint = text == QLatin1String(".");

    if (isAmount(*input)) {
        // Looks at what remains without the selection: a point may replace a selected one, but a
        // second one is refused.
        if (isPoint && (before + after).contains(QLatin1Char('.')))
            return;
        // Only marks the input; an amount outside the limits is still written, so the user can
        // type on towards a valid one.
        judge(before + text + after);
    } else if (input->getMode() == QLatin1String("digit") ? isPoint : now.startsWith(QLatin1Char('+')) && carret == 0) {
        return;
    }
    setText(before + text + after, start + int(text.size()));
}

void SoftKeyboard::deleteBack()
{
    if (!m_field || m_carretIndex == 0)
        return;
    // Cut to the text as in insert(), and then tested again, since the field may have been emptied
    // meanwhile.
    const int carret = std::min(m_carretIndex, int(m_field->text().size()));
    if (carret == 0)
        return;
    const QString rest = QString(m_field->text()).remove(carret - 1, 1);
    judge(rest);
    setText(rest, carret - 1);
}

bool SoftKeyboard::isWithinLimits(const QString& text, const SoftKeyboardInput& input)
{
    // Passes whatever the minimum is, since a decimal may follow.
    if (text == QLatin1String("0"))
        return true;
    // A zero in front is refused, as in "05". The second character exists here, because a lone "0"
    // has already returned.
    if (text.isEmpty() || text == QLatin1String(".")
        || (text.startsWith(QLatin1Char('0')) && text[1] != QLatin1Char('.')))
        return false;
    const qsizetype point = text.indexOf(QLatin1Char('.'));
    // With two decimals allowed, "1.234" has 5 - 1 - 1 = 3 and fails; -1 sets no limit.
    if (input.getDecimals() != -1 && point >= 0 && text.size() - point - 1 > input.getDecimals())
        return false;
    const double value = Convert::parseNumber(text);
    if (std::isnan(value) || value > input.getMaxValue())
        return false;
    // Who has typed "0.0" is on the way to a larger number.
    const bool unfinished = text.startsWith(QLatin1String("0."));
    // With a minimum of 0.01, "0.0" is tested as 0.01 and passes, while "0.00" is tested as 0.001
    // and fails.
    return !((unfinished ? Convert::parseNumber(text + QLatin1Char('1')) : value) < input.getMinValue());
}

void SoftKeyboard::judge(const QString& text)
{
    if (const auto input = m_input.lock())
        input->setIncorrect(!isWithinLimits(text, *input));
}

void SoftKeyboard::setText(const QString& text, int carretIndex)
{
    m_field->setText(text);
    // Set before drawCarret(), which places the caret by this index in the new text.
    m_carretIndex = carretIndex;
    m_field->setScrollX(m_field->maxScrollX());
    drawCarret();
}

void SoftKeyboard::updateCarretIndex()
{
    if (m_step != Step::Open)
        return;
    m_carretIndex = m_field->caretIndex();
    drawCarret();
}

void SoftKeyboard::drawCarret()
{
    removeCarret();
    const auto parent = m_field->parent();
    if (!parent)
        return;
    const auto box = m_field->characterBox(m_carretIndex);
    const auto last = m_field->characterBox(int(m_field->text().size()) - 1);
    // The caret stands left of the character at its index. At the end of the text there is none,
    // so it goes to the right edge of the last one, and in an empty field to 0.
    const double x = box ? box->left() : last ? last->right() : 0;
    m_carret = make<Sprite>();
    m_carret->graphics().fillRect(0, 0, carretWidth, m_field->line(0).height, carretColour);
    m_carret->setPosition(m_field->x() + x, m_field->y());
    // It is a sibling of the field and lies over it, so taps must pass through.
    m_carret->setTakesPointer(false);
    parent->addChild(m_carret);
    blink();
}

void SoftKeyboard::blink()
{
    // Fades out or in over 20 frames and then calls itself, so a full blink takes 40. It goes on
    // until removeCarret() stops the tween.
    if (m_carret)
        Tween::to(m_carret,
            {.time = blinkFrames,
                .inFrames = true,
                .alpha = m_carret->alpha() > 0 ? 0 : 1,
                .onEnd = bind<&SoftKeyboard::blink>(this)});
}

void SoftKeyboard::removeCarret()
{
    if (!m_carret)
        return;
    Tween::stop(m_carret.get());
    m_carret->removeFromParent();
    m_carret.reset();
}
