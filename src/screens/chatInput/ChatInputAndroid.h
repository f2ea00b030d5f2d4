/*
 * Declares the composer bar with its text field, four buttons and media panel behind the
 * IChatInput interface. Owners drive it through show(), activate() and their counterparts, while
 * panels reach it through the static signals, so that they need no pointer to it. Private handlers
 * turn taps, keys and signals into changes of the state below, and layOut() derives the places
 * from that state.
 */
#pragma once

#include "screens/chatInput/IChatInput.h"
#include "screens/chatInput/TypingNotice.h"

#include <optional>
#include <vector>

class IconButton;
class MediaKeyboard;
class ScreenClass;
class TextField;
enum class IconId;
struct KeyEvent;
struct PointerEvent;
struct Smile;

// The composer that the app draws itself, with its own panels in the keyboard's place.
class ChatInputAndroid : public IChatInput {
public:
    static constexpr const char* ATTACH_VOICE_MESSAGE = "attachVoiceMessage";
    static constexpr const char* ATTACH_GIFT = "attachGift";
    static constexpr const char* ATTACH_CAMERA = "attachCamera";
    // Opens one of these panels below the text field.
    static inline constinit Signal<QString> S_ATTACH {"ChatInput.S_ATTACH"};
    // Puts the emoji into the text; null deletes the character before the caret.
    static inline constinit Signal<std::shared_ptr<Smile>> S_SMILE_SELECTED {"ChatInput.S_SMILE_SELECTED"};
    // Closes the panel that is open, if there is one; heard until dispose(), also while the bar is
    // inactive.
    static inline constinit Signal<> S_CLOSE_MEDIA_KEYBOARD {"ChatInputAndroid.S_CLOSE_MEDIA_KEYBOARD"};

    void setBarWidth(int width) override;
    void setMaxTopY(int y) override;
    void moveTo(int y) override;
    // Counts the keyboard or panel below the bar as well, not just the bar.
    int barHeight() const override;
    bool mediaScreenActivated() const override;
    bool softKeyboardActivated() const override;
    bool closeMediaKeyboard() override;

    void activate() override;
    void deactivate() override;
    void dispose() override;
    // The handler returns whether it took the message; typed text is cleared only then. dispose()
    // drops it.
    void setCallBack(OnSend onSend) override { m_onSend = std::move(onSend); }

    void show(const QString& placeholder = {}) override;
    void hide() override;
    bool isShown() const override { return m_isShown; }
    QString value() const override;
    void setValue(const QString& text) override;
    void restore(const QString& text) override;
    void takeFocus() override;

    void initButtons(bool showPayButtons = false) override;
    // Blocks the sending only; the panel can still be opened.
    void blockStickers(bool block = true) override { m_takesStickers = !block; }
    void blockExtraFunctions() override;

protected:
    void construct() override;

private:
    enum class Choice { Stickers, Smiles };

    void followSignals(bool on);
    void followFinger(bool on);

    // Look
    std::shared_ptr<IconButton> addButton(IconId icon, Rgb colour, const Callback<QString>& onTap);
    void layOut();
    void fitLabel(double width);
    void layOutButtons(int height);
    void paintGround();
    void updateChoice();
    void updateButtons();

    // Text
    void onType();
    void onSend();
    void onKey(KeyEvent& event);
    void onSmile(const std::shared_ptr<Smile>& smile);
    void onSticker(const QString& message);
    void tellTyping();

    // Keyboards
    void letFocusGo();
    void onFocusLost();
    void onKeyboard();
    void openPanel(const ScreenClass& panel);
    void onChoiceTap();
    void onAttachTap();
    void onVoiceTap();
    void onAttach(const QString& panel);
    void onPress(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);

    OnSend m_onSend {};
    TypingNotice m_notice {};
    bool m_isDisposed = false;
    bool m_isActive = false;
    bool m_isShown = false;
    bool m_takesStickers = true;
    bool m_hasAttachments = true;
    bool m_showsPayButtons = false;
    // The field is to get the focus at the next activate(); hide() drops the wish.
    bool m_wantsFocus = false;
    // True only during the call in letFocusGo().
    bool m_givesFocusAway = false;
    int m_width = 320;
    // The keyboard's height as far as it concerns the bar. While inactive it may fall but not
    // rise: 0 stays 0 when a dialog's keyboard of 500 opens, and 500 becomes 0 when the keyboard
    // closes.
    int m_keyboardHeight = 0;
    // The bar alone, without keyboard or panel, and at least one unit() high once laid out.
    int m_barHeight = 0;
    // The stage y above which the growing field must not push the bar.
    int m_highestY = 0;
    // The size of the ground painted last, to save painting it again.
    QSize m_painted {};
    Choice m_choice = Choice::Stickers; // shown last
    std::optional<QPointF> m_press {}; // that began above, as long as it may be a tap
    // This and the next flag tell what the last tap closed; the next press clears both.
    bool m_tapClosedPanel = false;
    bool m_tapClosedKeyboard = false;

    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<TextField> m_label {};
    std::vector<std::shared_ptr<IconButton>> m_buttons {}; // the four below
    std::shared_ptr<IconButton> m_choiceButton {};
    std::shared_ptr<IconButton> m_attach {};
    std::shared_ptr<IconButton> m_send {};
    std::shared_ptr<IconButton> m_voice {};
    std::shared_ptr<MediaKeyboard> m_media {};
};
