#pragma once

#include "platform/PointerEvent.h"
#include "sys/signals/Signal.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/softKeyboard/SoftKeyboardInput.h"

#include <QRect>

class ImageBitmapData;
class Picture;
class Sprite;
class Stage;
class TextField;
struct KeyEvent;

// The app's own numeric keypad. It slides in over everything else, edits the input's text field directly and
// draws its caret there. At most one exists, from the first request until it has slid out again.
class SoftKeyboard : public Object {
public:
    static constexpr int DONE = 1001;
    static constexpr int BACKSPACE = 1002;
    static constexpr int ZERO = 1003; // looks like a function, types "0"

    // Ignored while there is a keypad: it stays with the input that asked first.
    static void openKeyboard(const std::shared_ptr<SoftKeyboardInput>& input);
    static void closeKeyboard();
    static std::shared_ptr<SoftKeyboard> getInstance();

    // What a field may hold besides the digits that were typed.
    static bool isWithinLimits(const QString& text, const SoftKeyboardInput& input);

    static int height();
    static int contentHeight(); // of the keys alone

    // A key was pressed, also one that changed nothing.
    struct Key {
        int code = 0; // DONE or BACKSPACE; 0 = a text
        QString text {};
    };
    static Signal<Key> S_KEY;
    static Signal<int> S_OPENING; // visible pixels
    static Signal<int> S_OPENED; // height
    static Signal<int> S_CLOSING; // visible pixels
    static Signal<> S_CLOSED;

    // Takes over the field's own caret, after a tap into it.
    void updateCarretIndex();
    void removeCarret();
    bool isShowed() const { return m_isShowed; } // it has slid in
    Keyboard::Step step() const { return m_step; }
    int visibleHeight() const;

private:
    template <class T, class... Args> friend std::shared_ptr<T> make(Args&&... args);

    using Step = Keyboard::Step;

    struct PlacedKey {
        QRect box {};
        Key key {};
        bool isBlank() const { return key.code == 0 && key.text.isEmpty(); }
    };

    SoftKeyboard(std::shared_ptr<Stage> stage, const std::shared_ptr<SoftKeyboardInput>& input);

    void open();
    void makeKeys(const QString& mode);
    void onOpeningStep();
    void onOpened();
    void close();
    void onClosingStep();
    void end();
    void onTurned();
    void stopListening();

    void onDown(PointerEvent& event);
    void onTouch(PointerEvent& event);
    void onTouchEnd(PointerEvent& event);
    void onRealKey(KeyEvent& event);
    const PlacedKey* keyFor(const KeyEvent& event) const;
    bool takesPlus() const;
    void paste();
    void sendAll(const QString& keys);
    void press(const PlacedKey& placed);
    void send(const Key& key);
    void onHeld();
    void letGo();

    void insert(const QString& text);
    void deleteBack();
    void setText(const QString& text, int carretIndex);
    void judge(const QString& text);
    void drawCarret();
    void blink();

    Step m_step = Step::Opening;
    bool m_isShowed = false;
    std::shared_ptr<Stage> m_stage;
    std::weak_ptr<SoftKeyboardInput> m_input;
    std::shared_ptr<TextField> m_field;
    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Picture> m_keys {};
    std::shared_ptr<ImageBitmapData> m_bitmap {};
    std::shared_ptr<Picture> m_highlight {};
    std::shared_ptr<Sprite> m_carret {};
    int m_carretIndex = 0;

    std::vector<PlacedKey> m_placed {};
    int m_finger = 0; // on the key that was pressed last
    qint64 m_repeatTime = 0;
    int m_repeats = 0;
};
