/*
 * Declares a composer whose bar grows with its text and rises with the keyboard. The owner sets
 * the callback and the width, shows the bar and activates its button; showing and activating are
 * separate steps. S_HEIGHT_CHANGED is the owner's cue to read barHeight again.
 */
#pragma once

#include "gui/chatInput/IChatInput.h"
#include "sys/softKeyboard/Keyboard.h"

class BitmapButton;
class TextField;
struct Smile;

// The composer that the app draws itself.
class ChatInputAndroid : public IChatInput {
public:
    static constexpr const char* ATTACH_VOICE_MESSAGE = "attachVoiceMessage";
    static constexpr const char* ATTACH_GIFT = "attachGift";
    static constexpr const char* ATTACH_CAMERA = "attachCamera";
    // Opens one of these panels below the text field.
    static inline constinit Signal<QString> S_ATTACH {"ChatInput.S_ATTACH"};
    // Puts the emoji into the text; null deletes the character before the caret.
    static inline constinit Signal<std::shared_ptr<Smile>> S_SMILE_SELECTED {"ChatInput.S_SMILE_SELECTED"};
    static inline constinit Signal<> S_CLOSE_MEDIA_KEYBOARD {"ChatInputAndroid.S_CLOSE_MEDIA_KEYBOARD"};

    void setBarWidth(int width) override;
    // Ignored: the bar grows with its text without an upper limit.
    void setMaxTopY(int) override {}
    // The y of the bar's upper edge; the next layOut sets it anew.
    void moveTo(int y) override { setY(y); }
    int barHeight() const override;

    void activate() override;
    void deactivate() override;
    void dispose() override;
    // The callback's result decides whether the sent text is cleared.
    void setCallBack(OnSend onSend) override { m_onSend = std::move(onSend); }

    void show(const QString& placeholder = {}) override;
    void hide() override;
    bool isShown() const override { return m_isShown; }
    QString value() const override;
    void setValue(const QString& text) override;

    // These three do nothing, since send is the only button here.
    void initButtons(bool) override {}
    void blockStickers(bool) override {}
    void blockExtraFunctions() override {}

protected:
    void construct() override;

private:
    void layOut();
    void onType();
    void onSend();

    OnSend m_onSend {};
    bool m_isShown = false;
    // In use until setBarWidth is called, for instance when the keyboard moves before that.
    int m_width = 320;
    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<BitmapButton> m_send {};
};
