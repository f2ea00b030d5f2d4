/*
 * Shows a message, or a prompt while there is none, above an underline and beside an icon that
 * tells adding from editing. A changed text or width goes through redraw(), which renders
 * everything and then reports by updateCallback. Long messages are laid out up to three times
 * until they are short enough.
 */
#include "gui/components/PayMessagePreviewBox.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
constexpr int mostLines = 3;
constexpr int underlineHeight = 8;
constexpr double underlineThickness = 2;
int iconSide() { return int(std::ceil(0.35 * Config::FINGER_SIZE())) * 2; }
double fontSize() { return 0.7 * Config::fingers(0.8) - 2 * Config::MARGIN(); }

// The first two lines of a text that was just laid out.
QString shortened(const QString& text, const TextField& field)
{
    // Lines count from 0. Of "Hello my / dear friend / and so / on" this takes "dear friend", and
    // the result is "Hello my dear friend...". A blank second line gets no dots.
    const TextField::Line second = field.line(1);
    const QString end = UI::trimRight(text.mid(second.from, second.length));
    return text.left(second.from) + (end.isEmpty() ? end : end + QStringLiteral("..."));
}
}

void PayMessagePreviewBox::construct()
{
    Sprite::construct();
    m_description = make<Picture>();
    m_underline = make<Picture>();
    m_icon = make<Picture>();
    for (const auto& part : {m_description, m_underline, m_icon})
        addChild(part);
}

void PayMessagePreviewBox::setTextValue(const QString& text)
{
    if (text == m_text)
        return;
    m_text = text;
    redraw();
}

void PayMessagePreviewBox::setEmptyLabelText(const QString& prompt)
{
    if (prompt == m_prompt)
        return;
    m_prompt = prompt;
    // Before the first rendering, or while a message hides the prompt, keeping the new prompt is
    // enough: the next render() reads it.
    if (m_description->bitmap() && UI::isEmpty(m_text))
        render();
}

void PayMessagePreviewBox::setViewWidth(int width)
{
    width = std::max(1, width);
    if (width == m_width)
        return;
    m_width = width;
    redraw();
}

void PayMessagePreviewBox::redraw()
{
    render();
    updateCallback();
}

void PayMessagePreviewBox::render()
{
    const bool isEmpty = UI::isEmpty(m_text);
    const QString prompt = m_prompt.isEmpty() ? Lang::emptyLabel : m_prompt;
    m_icon->setBitmap(makeIcon(isEmpty ? IconId::StripPlus : IconId::StripEdit, iconSide(), iconSide()));
    m_icon->setX(m_width - m_icon->width());

    const double room = m_width - iconSide() - Config::DOUBLE_MARGIN();
    renderText(UI::trim(isEmpty ? prompt : m_text), room);
    UI::replaceBitmap(
        *m_underline, UI::drawInputUnderLine(AppTheme::GREY_MEDIUM, int(room), underlineHeight, underlineThickness));
    // Only now is the height of the description known.
    m_underline->setY(m_description->height());
    // Taps count between and below its parts, too.
    graphics().clear();
    // A single line of text may end above the icon's lower edge, so the deeper of the two counts.
    graphics().fillRect(0, 0, m_width, std::max(m_underline->y() + underlineHeight, m_icon->height()), 0, 0);
}

void PayMessagePreviewBox::renderText(const QString& text, double width)
{
    TextLook look {
        .text = text,
        .width = width,
        .align = Align::Left,
        .fontSize = fontSize(),
        .wordWrap = true,
        .textColor = AppTheme::GREY_MEDIUM,
        .isTransparent = true,
        .customName = QStringLiteral("PayMessagePreviewBox.textsnapshot"),
    };
    // Each rendering leaves its layout in the shared text field, so the lines must be counted
    // before anything else is rendered.
    UI::replaceBitmap(*m_description, UI::renderText(look));
    if (UI::getTextField()->lineCount() <= mostLines)
        return;
    look.text = shortened(text, *UI::getTextField());
    UI::replaceBitmap(*m_description, UI::renderText(look));
    // The dots may have pushed a word into a third line.
    const auto lastWord = look.text.lastIndexOf(' ');
    if (UI::getTextField()->lineCount() < mostLines || lastWord < 0)
        return;
    // Gives up the last word to get back to two lines: "Hello my dear friend..." becomes "Hello my
    // dear...". A text without a space has no word to give up and stays as it is.
    look.text = look.text.left(lastWord) + QStringLiteral("...");
    UI::replaceBitmap(*m_description, UI::renderText(look));
}

void PayMessagePreviewBox::dispose()
{
    updateCallback = nullptr;
    graphics().clear();
    for (const auto& part : {m_description, m_underline, m_icon})
        UI::destroy(part);
}
