#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

class BitmapButton;
class Input;
class Picture;

// A line to edit in place, with a pencil that becomes a tick while editing. An edit that leaves a title empty is
// undone.
class TitleTextEditor : public Sprite {
public:
    explicit TitleTextEditor(bool showButtons = true);

    // Off: an edit counts only by the tick, and leaving the line undoes it.
    bool savesWhenLeft = true;
    bool mayBeEmpty = false;

    // An edit has ended and really changed the value.
    Signal<> S_CHANGED {"TitleTextEditor.S_CHANGED"};

    QString value() const;
    void setValue(const QString& value);
    // News from elsewhere: an edit under way goes on, but falls back to it.
    void updateValue(const QString& value);
    QString prompt() const;
    void setPrompt(const QString& prompt);
    // As when the line is left, but at once: for a screen that closes.
    void finishEditing();

    void draw(double componentWidth);
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void startEditing();
    void selectAll();
    void save();
    void onLeft();
    void finish();
    void discard();
    void onEditTap();
    void onFocusOut();
    void showAccept(bool accept);

    bool m_showButtons;
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<BitmapButton> m_edit {};
    std::shared_ptr<BitmapButton> m_accept {};
    std::shared_ptr<Picture> m_underline {};
    QString m_valueBefore {};
    bool m_isActive = false;
    bool m_isEditing = false;
    bool m_isDisposed = false;
};
