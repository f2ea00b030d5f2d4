#pragma once

#include "platform/Sprite.h"

class BitmapButton;
class DotLoader;
class Input;
class Picture;
class PayWait;
class SettingPWP;

// One of the two limits of one-click payments: a number to change, and to save or give up.
class ItemSubWithoutSetting : public Sprite {
public:
    enum class Limit { Payment, Day };
    explicit ItemSubWithoutSetting(Limit limit)
        : m_limit(limit)
    {
    }

    void draw(int width); // also after a change of language
    double height() const override;
    // The stored limit may be another one. What the user has typed stays.
    void follow();
    void reset(); // and is given up
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    enum class State { Open, Changed, Waiting, Saved };

    int stored() const;
    int most() const;
    QString caption() const;
    void setState(State state);
    void updateInput();
    void onFocusIn() { m_isFocused = true; }
    void onFocusOut();
    void onSave();
    void onCancel();
    void onWait();
    void settle();

    Limit m_limit;
    State m_state = State::Open;
    int m_value = 0;
    bool m_isFocused = false;
    bool m_isActive = false;
    bool m_isDisposed = false;
    std::shared_ptr<Picture> m_caption {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<Picture> m_mark {};
    std::shared_ptr<DotLoader> m_loader {};
    std::shared_ptr<BitmapButton> m_save {};
    std::shared_ptr<BitmapButton> m_cancel {};
    std::shared_ptr<PayWait> m_wait {};
};
