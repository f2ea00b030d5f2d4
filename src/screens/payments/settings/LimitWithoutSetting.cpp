#include "screens/payments/settings/LimitWithoutSetting.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/payments/settings/ItemSubWithoutSetting.h"
#include "screens/payments/settings/SettingText.h"

void LimitWithoutSetting::construct()
{
    Sprite::construct();
    m_header = make<Picture>();
    addChild(m_header);
    m_rows = {
        make<ItemSubWithoutSetting>(ItemSubWithoutSetting::Limit::Payment),
        make<ItemSubWithoutSetting>(ItemSubWithoutSetting::Limit::Day),
    };
    for (const auto& row : m_rows)
        addChild(row);
}

void LimitWithoutSetting::draw(int width)
{
    const int margin = Config::DOUBLE_MARGIN();
    UI::replaceBitmap(
        *m_header, SettingText {.text = Lang::limitsWithoutSettings, .wraps = true}.render(width - 2 * margin));
    m_header->setPosition(margin, margin);
    double y = margin + m_header->height();
    for (const auto& row : m_rows) {
        row->draw(width);
        row->setY(int(y) + Config::MARGIN());
        y = row->y() + row->height();
    }
}

double LimitWithoutSetting::height() const { return m_rows.back()->y() + m_rows.back()->height(); }

void LimitWithoutSetting::show()
{
    for (const auto& row : m_rows)
        m_isShown ? row->follow() : row->reset();
    m_isShown = true;
}

void LimitWithoutSetting::hide()
{
    m_isShown = false;
    deactivate();
}

void LimitWithoutSetting::activate()
{
    if (m_isShown)
        for (const auto& row : m_rows)
            row->activate();
}

void LimitWithoutSetting::deactivate()
{
    for (const auto& row : m_rows)
        row->deactivate();
}

void LimitWithoutSetting::dispose()
{
    for (const auto& row : m_rows)
        row->dispose();
    UI::destroy(m_header);
}
