#pragma once

#include "gui/input/InputFrame.h"
#include "gui/input/KeypadSession.h"
#include "platform/TextField.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/pool/IPoolItem.h"
#include "sys/signals/Signal.h"

#include <cmath>

// A line to type into, on the phone's keyboard or on the app's keypad, or only to tap on. It shows a label
// while nothing was typed and the field has no focus.
//
//     m_phone = make<Input>();
//     m_phone->setParams(Lang::enterPhoneNumber, Input::MODE_PHONE);
//     m_phone->S_CHANGED.add(bind<&LoginScreen::onPhoneChanged>(this));
//     view()->addChild(m_phone->view());
//     m_phone->setWidth(300);
//     m_phone->activate(); // with the screen
class Input : public MobileClip, public IPoolItem, public SoftKeyboardInput {
public:
    static constexpr const char* MODE_INPUT = "input";
    static constexpr const char* MODE_PASSWORD = "password"; // reads back as "input"
    static constexpr const char* MODE_DIGIT = "digit";
    static constexpr const char* MODE_DIGIT_DECIMAL = "digitdecimal";
    static constexpr const char* MODE_PHONE = "phone";
    static constexpr const char* MODE_BUTTON = "button"; // also without a mode

    // An edit by the user alone.
    Signal<> S_CHANGED {"Input.S_CHANGED"};
    Signal<> S_FOCUS_IN {"Input.S_FOCUS_IN"};
    // At each forceFocusOut(), too, and on phones once more when the keyboard has gone.
    Signal<> S_FOCUS_OUT {"Input.S_FOCUS_OUT"};
    Signal<> S_TAPPED {"Input.S_TAPPED"}; // "button" alone
    Signal<> S_INFOBOX_TAPPED {"Input.S_INFOBOX_TAPPED"};

    virtual void setMode(const QString& mode);
    void setParams(const QString& label = QStringLiteral(""), const QString& mode = QString::fromLatin1(MODE_INPUT));
    QString getMode() const override { return m_mode; }

    // "" while the label shows. A null text empties the field, which stays blank until it loses the focus.
    QString value() const;
    virtual void setValue(const QString& value);
    void resetValue(); // back to the label

    virtual void setLabelText(const QString& label, std::optional<Rgb> colour = {});
    // For a change of language.
    void updateLabelVulue(const QString& label = QStringLiteral(""));
    const QString& getDefValue() const { return m_labelText; }

    void setFocus(); // its keyboard comes up
    // Shows the label again if the field was left empty.
    void forceFocusOut();
    // For its limits (maxChars, allowed) and its selection.
    std::shared_ptr<TextField> getTextField() const override { return m_field; }

    // A small tag before the text. Adding and removing it leaves the input active.
    void setInfoBox(const InfoBox& box = {});
    void removeInfoBox(bool redraw = true);
    QString getInfoBoxValue() const { return m_frame->tagText(); }

    // --- Looks ---
    int width() const { return m_width; }
    void setWidth(int width);
    int height() const { return inputHeight(); }
    static int inputHeight();
    static int padding();
    void setRoundBG(bool round);
    // These show at the next redrawing. A corner value shows a radius of half of it.
    void setRoundRectangleRadius(double corner) { m_frame->corner = corner; }
    void setDownBorder(bool only) { m_frame->hasDownBorder = only; } // a line along the bottom in place of a frame
    void setBorderVisibility(bool visible) { m_frame->hasBorder = visible; }
    void setBackgroundColor(Rgb colour) { m_frame->backgroundColor = colour; }
    void setBackgroundAlpha(int alpha) { m_frame->backgroundAlpha = alpha; } // 1 or 0, of the frame, too
    void setTextColor(Rgb colour);
    // With its colour.
    void updateTextFormat(const TextFormat& format);

    // --- Limits of a number, judged by the keypad ---
    void setDecimals(int decimals) { m_decimals = decimals, m_hasLimits = true; }
    int getDecimals() const override { return m_decimals; }
    void setMaxValue(double value) { m_maxValue = value, m_hasLimits = true; }
    double getMaxValue() const override { return m_maxValue; }
    void setMinValue(double value) { m_minValue = value, m_hasLimits = true; }
    double getMinValue() const override { return m_minValue; }
    // Red, once there is a limit.
    void setIncorrect(bool incorrect) override;
    bool getIncorrect() const { return m_incorrect; }

    virtual void activate();
    // Closes the keypad, whoever opened it.
    virtual void deactivate();
    void dispose() override;

    bool inUse() const override { return m_inUse; }
    // An input given back is disposed.
    void setInUse(bool inUse) override;

protected:
    void construct() override;

    virtual void drawView();
    // After every change of the text, the label or the focus.
    virtual void showLabel();
    void fitLabel();
    const std::shared_ptr<TextField>& labelField() const { return m_label; }

private:
    bool isTyped() const { return m_mode == QLatin1String(MODE_INPUT); }
    bool isKeypadMode() const;
    void applyMode();
    void applyColours();
    void setLabelShown(bool shown);

    void focusIn();
    void focusOut();
    void onFieldFocusOut();
    void onKeyboard(Keyboard::Step step);
    bool isTypedInto() const;
    void onLeft();
    void onEdit();
    void onViewTap() { S_TAPPED.invoke(); }
    void onInfoBoxTap() { S_INFOBOX_TAPPED.invoke(); }

    void onFieldTap();
    void onKeypadClosed();
    void onKeypadGone();

    std::shared_ptr<InputFrame> m_frame {};
    std::shared_ptr<KeypadSession> m_keypad {};
    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<TextField> m_label {};
    QString m_labelText = QStringLiteral("");
    std::optional<Rgb> m_labelColor {};
    bool m_labelShown = true;
    QString m_mode {};
    bool m_isPassword = false;
    bool m_isActive = false;
    bool m_inUse = false;

    int m_width = 320;
    int m_lineHeight = 0;
    Rgb m_textColor = AppTheme::BLACK;

    int m_decimals = -1;
    double m_maxValue = NAN;
    double m_minValue = NAN;
    bool m_hasLimits = false;
    bool m_incorrect = false;
};
