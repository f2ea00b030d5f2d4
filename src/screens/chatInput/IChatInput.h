#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

#include <functional>

class LocalSoundFileData;

// The bar at the bottom of a chat in which the user writes and sends: drawn by the app (ChatInputAndroid), or the
// iPhone's own view (ChatInputIOS). Both tell S_HEIGHT_CHANGED when what lies above them must be laid out anew.
class IChatInput : public Sprite {
public:
    // Either a text, which may be a whole structured message, or a recorded voice.
    struct Message {
        QString text {};
        std::shared_ptr<LocalSoundFileData> voice {};
    };
    // False when the message was refused: the text then stays in the field.
    using OnSend = std::function<bool(const Message& message)>;

    // The iPhone's view knows the snapshots of a chat ("") and of a question (SNAPSHOT_TYPE_RAVLO).
    static std::shared_ptr<IChatInput> ofThisPhone(const QString& placeholder = {}, const QString& snapshotType = {});
    static inline const QString SNAPSHOT_TYPE_RAVLO = QStringLiteral("ravlo");

    virtual void setBarWidth(int width) = 0; // no effect on an iPhone
    virtual void setMaxTopY(int y) = 0; // how far it may grow
    virtual void moveTo(int y) = 0; // no effect on an iPhone
    virtual int barHeight() const = 0; // with the keyboard below it
    virtual int getStartHeight() const { return 0; } // of the closed bar on an iPhone

    // One of the app's own panels stands in the keyboard's place, or the keyboard is up. True until the next press,
    // since the tap above that closes them does no more.
    virtual bool mediaScreenActivated() const { return false; }
    virtual bool softKeyboardActivated() const { return false; }
    // False when there is none.
    virtual bool closeMediaKeyboard() { return false; }

    virtual void activate() = 0;
    virtual void deactivate() = 0;
    virtual void dispose() = 0;
    virtual void setCallBack(OnSend onSend) = 0;

    virtual void show(const QString& placeholder = {}) = 0;
    virtual void hide() = 0;
    virtual bool isShown() const = 0;
    virtual QString value() const = 0;
    virtual void setValue(const QString& text) = 0;
    virtual void takeFocus() {} // an iPhone's view does so with each text
    // What was being written before: it waits for the user to go on.
    virtual void restore(const QString& text) = 0;
    // A text that was refused only after it had left the field; something else may stand there by now.
    void putBack(const QString& text);

    // The picture that stands in for the iPhone's view while the screen slides.
    virtual void showBG() {}
    virtual void hideBackground() {}

    virtual void initButtons(bool showPayButtons = false) = 0;
    virtual void blockStickers(bool block = true) = 0;
    virtual void blockExtraFunctions() = 0; // attachments, for good

    Signal<> S_HEIGHT_CHANGED {"ChatInput.S_HEIGHT_CHANGED"};
};
