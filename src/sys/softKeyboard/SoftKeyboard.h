#pragma once

#include "platform/PointerEvent.h"
#include "sys/signals/Signal.h"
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
    static constexpr int NEWLINE = -1; // ends a row of a layout
    static constexpr int DONE = 1001;
    static constexpr int BACKSPACE = 1002;
    static constexpr int ZERO = 1003;

    // Ignored while a keypad is shown or slides out; one that slides in takes the new input's mode and limits.
    static void openKeyboard(const std::shared_ptr<SoftKeyboardInput>& input);
    static void closeKeyboard();
    static std::shared_ptr<SoftKeyboard> getInstance();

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

    // The height of Android's keyboard, measured anew at each opening.
    static Signal<> S_REAL_HEIGHT_DETECTED;
    static void startDetectHeight();
    static void stopDetectHeight();
    static int detectedKeyboardHeight(); // -1 until measured
    static bool extensionKeyboardHeightDetected() { return false; }
    static int getRealKeyboardHeight(); // -1 = unknown
    static int getPrecalculatedKeyboardHeight();

    // Takes over the field's own caret, after a tap into it.
    void updateCarretIndex();
    void removeCarret();
    bool isShowed() const { return m_isShowed; }

    explicit SoftKeyboard(Stage* stage);

private:
    struct PlacedKey {
        QRect box {};
        Key key {};
        bool isBlank() const { return key.code == 0 && key.text.isEmpty(); }
    };

    void open(const std::shared_ptr<SoftKeyboardInput>& input);
    void close();
    void end();
    void makeView(const QString& mode);
    void onOpeningStep();
    void onOpened();
    void onClosingStep();
    void onOrientationChange();
    int visibleHeight() const;

    void onDown(PointerEvent& event);
    void onUp();
    void onRealKey(KeyEvent& event);
    void onLongPress();
    void startRepeat();
    void repeat();
    void letGo();
    void send(const Key& key);

    void insert(const QString& text);
    void deleteBack();
    void setText(const QString& text, int caret);
    void judge(const QString& text);
    void drawCarret();
    void blink();

    std::shared_ptr<Stage> m_stage;
    std::weak_ptr<SoftKeyboardInput> m_input {};
    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Picture> m_keys {};
    std::shared_ptr<Picture> m_highlight {};
    std::shared_ptr<Sprite> m_carret {};
    std::vector<PlacedKey> m_placed {};
    PlacedKey m_pressed {};
    int m_carretIndex = 0;
    bool m_isBusy = false;
    bool m_isShowed = false;
};
