/*
 * Shows a password input with a caption, a line below it and an eye that switches the masking. A
 * tap on the eye changes this field and then reports the new state through onMasked, whereas
 * setMasked() called from outside changes the field without a report. An owner can therefore pass
 * the state on to another field without setting off a loop.
 */
#include "screens/payments/settings/FieldInputComponent.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "screens/payments/settings/SettingText.h"

namespace {
constexpr double paleEye = 0.5;
constexpr int lineThickness = 2;
int padding() { return int(2.5 * Config::MARGIN()); }
int inputTop() { return padding() - Config::MARGIN(); }
}

void FieldInputComponent::construct()
{
    Sprite::construct();
    m_caption = make<Picture>();
    m_input = make<Input>();
    // The mode and the pale eye set here have to match m_isMasked, which starts as true.
    m_input->setParams(m_label, Input::MODE_PASSWORD);
    m_input->setBorderVisibility(false);
    m_input->setBackgroundAlpha(0);
    m_input->setTextColor(AppTheme::GREY_MEDIUM);
    m_input->S_CHANGED.add(bind<&FieldInputComponent::onEdit>(this));
    m_eye = make<IconButton>(IconId::IconEYE, Config::fingers(0.4));
    m_eye->setOverflow(Config::MARGIN(), Config::MARGIN(), Config::MARGIN(), Config::MARGIN());
    m_eye->tapCallback = bind<&FieldInputComponent::onEye>(this);
    m_eye->setAlpha(paleEye);
    addChild(m_caption);
    addChild(m_input->view());
    addChild(m_eye);
}

QString FieldInputComponent::value() const { return m_input->value(); }

void FieldInputComponent::setMasked(bool masked)
{
    m_isMasked = masked;
    m_input->setMode(masked ? Input::MODE_PASSWORD : Input::MODE_INPUT);
    m_eye->setAlpha(masked ? paleEye : 1);
}

void FieldInputComponent::onEye()
{
    // The state changes first, so that the callback gets the new one.
    setMasked(!m_isMasked);
    onMasked(m_isMasked);
}

void FieldInputComponent::setFocus() { m_input->setFocus(); }

void FieldInputComponent::draw(int width)
{
    const int left = Config::DOUBLE_MARGIN();
    UI::replaceBitmap(*m_caption, SettingText {m_label}.render(width - 2 * left));
    m_caption->setX(left);
    m_input->updateLabelVulue(m_label);
    m_eye->setX(int(width - m_eye->width() - 2 * padding()));
    m_input->view()->setPosition(left, inputTop());
    // The input ends where the eye begins, so the eye is placed first. With a width of 400, a
    // padding of 25, a left of 20 and an eye of 40, the eye is at 310 and the input is 290 wide.
    m_input->setWidth(std::max(1, int(m_eye->x()) - left));
    m_eye->setY(int(inputTop() + (m_input->height() - m_eye->height()) / 2));
    graphics().clear();
    graphics().fillRect(
        padding(), inputTop() + m_input->height(), width - 2 * padding(), lineThickness, AppTheme::GREY_SEMI_LIGHT);
}

// Ends at the lower edge of the line that draw() fills, so both must change together.
double FieldInputComponent::height() const { return inputTop() + m_input->height() + lineThickness; }

void FieldInputComponent::activate()
{
    m_input->activate();
    m_eye->activate();
}

void FieldInputComponent::deactivate()
{
    m_input->deactivate();
    m_eye->deactivate();
}

void FieldInputComponent::dispose()
{
    m_input->dispose();
    m_eye->dispose();
    UI::destroy(m_caption);
}
