/*
 * Lays out a row of optional icon, label and switch, and passes each toggle on to its owner.
 * create() makes the parts on the first call and reuses them later; size changes go through
 * layOut(), which waits for a switch and enough width. After dispose() neither does anything.
 */
#include "gui/button/OptionSwitcher.h"

#include "Config.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/RowLabel.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

namespace {
// Fixed pixels around the switch.
constexpr int marginAbove = 8;
constexpr int marginBeside = 25;
}

OptionSwitcher::OptionSwitcher()
    : m_textColor(AppTheme::GREY_DARK)
    , m_height(Config::FINGER_SIZE())
{
}

void OptionSwitcher::create(const OptionRow& row)
{
    if (m_isDisposed)
        return;
    // A row without a colour keeps the one from before, at first the dark grey of the constructor.
    m_textColor = row.textColor.value_or(m_textColor);
    m_label = row.label.isEmpty() ? Lang::noLabbel : row.label;
    m_width = row.width;
    m_height = row.height > 0 ? row.height : Config::FINGER_SIZE();
    m_expand = row.expand;
    m_isSelected = row.selected;
    // Only the first icon is taken; a later row changes the label, sizes and state but not the
    // picture.
    if (!iconBitmap && row.icon) {
        iconBitmap = make<Picture>(row.icon, true);
        addChild(iconBitmap);
    }
    if (!textBitmap) {
        textBitmap = make<Picture>();
        addChild(textBitmap);
    }
    if (!toggler) {
        toggler = make<BitmapToggleSwitch>();
        toggler->setOverflow(marginAbove, marginBeside, marginBeside, marginAbove);
        toggler->tapCallback = bind<&OptionSwitcher::onToggled>(this);
        addChild(toggler);
    }
    layOut();
    toggler->setIsSelected(m_isSelected);
}

void OptionSwitcher::activate()
{
    if (toggler)
        toggler->activate();
}

void OptionSwitcher::deactivate()
{
    if (toggler)
        toggler->deactivate();
}

void OptionSwitcher::dispose()
{
    if (m_isDisposed)
        return;
    m_isDisposed = true;
    onSwitchCallback = nullptr;
    if (toggler)
        toggler->dispose();
    UI::destroy(textBitmap);
    UI::destroy(iconBitmap);
}

void OptionSwitcher::setIsSelected(bool selected)
{
    m_isSelected = selected;
    if (toggler)
        toggler->setIsSelected(selected);
}

void OptionSwitcher::setSize(int width, int height)
{
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    layOut();
}

// The right edge of the switch, which lies left of the row's end when the row does not expand.
double OptionSwitcher::trueWidth() const { return toggler ? toggler->x() + toggler->width() : 0; }

void OptionSwitcher::layOut()
{
    if (!m_isDisposed && toggler && m_width >= Config::FINGER_SIZE_DOUBLE())
        updateViewPort();
}

void OptionSwitcher::updateViewPort()
{
    const int narrowest = Config::fingers(0.6);
    double start = 0;
    if (iconBitmap) {
        placeAt(0, *iconBitmap);
        // Narrow icons share one column so that labels line up: if the least width is 60, an icon
        // of 40 starts the label at 60, while one of 80 with a margin of 10 starts it at 90.
        start = iconBitmap->width() < narrowest ? narrowest : iconBitmap->width() + Config::MARGIN();
    }
    // The label comes before the switch, whose place depends on the label's new width unless the
    // row expands. Then the switch stands at the right end: 600 wide with a switch of 90 puts it
    // at 510.
    placeLabel(start, m_textColor);
    placeAt(m_expand ? m_width - toggler->width() : start + textBitmap->width() + Config::MARGIN(), *toggler);
}

void OptionSwitcher::placeLabel(double x, Rgb colour)
{
    UI::replaceBitmap(
        *textBitmap, RowLabel::render(m_label, m_width - x - Config::fingers(1.2), Config::fingers(0.34), colour));
    placeAt(x, *textBitmap);
}

void OptionSwitcher::placeAt(double x, Node& part) const { part.setPosition(x, int((m_height - part.height()) / 2)); }

void OptionSwitcher::onToggled()
{
    S_CLICK.invoke(m_label);
    // The local pointer keeps the switch alive through the callback, whatever the owner does
    // there.
    const auto switchNow = toggler;
    onSwitchCallback(switchNow->isSelected());
    // Read again after the callback, so an owner that sets the switch back in it leaves the row
    // with the matching state. Until then the field holds the earlier state, unless
    // setIsSelected() is called.
    m_isSelected = switchNow->isSelected();
}
