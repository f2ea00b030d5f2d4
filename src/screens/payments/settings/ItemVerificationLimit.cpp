#include "screens/payments/settings/ItemVerificationLimit.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"
#include "utils/BaseGraphicsUtils.h"

#include <cmath>
#include <numbers>

namespace {
constexpr double radiusPart = 0.37; // of the width
constexpr double alarming = 0.8;
constexpr double startAngle = 110; // degrees; the gap points down
constexpr double ringAngle = 320;

struct LimitKind {
    const char* type;
    LangText name;
    IconId icon;
};
constexpr LimitKind limitKinds[] = {
    {AccountLimit::IDENTIFICATION_LIMIT_DEPOSITS, Lang::IDENTIFICATION_LIMIT_DEPOSITS, IconId::IconLimitDeposits},
    {AccountLimit::IDENTIFICATION_LIMIT_WITHDRAWALS, Lang::IDENTIFICATION_LIMIT_WITHDRAWALS,
        IconId::IconLimitWithdrawal},
    {AccountLimit::INCOMING_LIMIT_AMOUNT_1M, Lang::INCOMING_LIMIT_AMOUNT_1M, IconId::IconLimitDollar},
    {AccountLimit::OUTGOING_LIMIT_AMOUNT_1M, Lang::OUTGOING_LIMIT_AMOUNT_1M, IconId::IconLimitGrid},
    {AccountLimit::TOTAL_EQUITY_USD, Lang::TOTAL_EQUITY_USD, IconId::IconLimitDollar},
    {AccountLimit::SELVORIN_INCOMING_LIMIT_AMOUNT_Q, Lang::SELVORIN_INCOMING_LIMIT_AMOUNT_Q, IconId::IconLimitDollar},
};

struct GaugeText {
    QString text {};
    double size = 0;
    Rgb colour = 0;
    bool bold = false;
    bool wraps = false;
};

void drawText(Picture& picture, const GaugeText& look, int width)
{
    UI::replaceBitmap(picture,
        UI::renderText({
            .text = look.text,
            .width = double(std::max(1, width)),
            .multiline = look.wraps,
            .bold = look.bold,
            .fontSize = look.size * Config::FINGER_SIZE(),
            .wordWrap = look.wraps,
            .textColor = look.colour,
            .isTransparent = true,
        }));
}

void fillArc(Graphics& graphics, QPointF centre, double radius, double thickness, double degrees, Rgb colour)
{
    constexpr double radian = std::numbers::pi / 180;
    graphics.beginFill(colour);
    BaseGraphicsUtils::drawBand(graphics,
        {
            .centre = centre,
            .startAngle = startAngle * radian,
            .endAngle = (startAngle + degrees) * radian,
            .radius = radius + thickness / 2,
        },
        radius - thickness / 2);
    graphics.endFill();
}
}

void ItemVerificationLimit::construct()
{
    Sprite::construct();
    for (auto* picture : {&m_percent, &m_amount, &m_maximum, &m_icon, &m_name}) {
        *picture = make<Picture>();
        addChild(*picture);
    }
    if (m_limit.maxLimit != 0)
        m_used = double(m_limit.current) / m_limit.maxLimit;
    const bool isAlarming = m_limit.maxLimit == 0 ? m_limit.current > 0 : m_used > alarming;
    m_colour = isAlarming ? AppTheme::RED_MEDIUM : AppTheme::GREEN_MEDIUM;
}

int ItemVerificationLimit::centreX(int width) { return int(2 * radiusPart * width); }

void ItemVerificationLimit::drawRing(QPointF centre, double radius)
{
    graphics().clear();
    fillArc(graphics(), centre, radius, std::max(1.0, 0.01 * Config::FINGER_SIZE()), ringAngle, m_colour);
    if (m_used > 0)
        fillArc(graphics(), centre, radius, 0.08 * Config::FINGER_SIZE(), ringAngle * std::min(1.0, m_used), m_colour);
}

void ItemVerificationLimit::draw(int width)
{
    const double radius = radiusPart * width;
    const QPointF centre(centreX(width), radius + 2 * Config::DOUBLE_MARGIN());
    drawRing(centre, radius);

    drawText(*m_percent, {QString::number(qint64(m_used * 100)) + '%', 0.6, AppTheme::GREY_MEDIUM}, width);
    drawText(*m_amount, {QStringLiteral("€ ") + QString::number(m_limit.current), 0.7, m_colour, true}, width);
    drawText(*m_maximum, {Lang::textOf + " " + QString::number(m_limit.maxLimit), 0.5, AppTheme::GREY_MEDIUM}, width);
    const int side = Config::FINGER_SIZE();
    for (const LimitKind& kind : limitKinds) {
        if (m_limit.type != QLatin1String(kind.type))
            continue;
        m_icon->setBitmap(makeIcon(kind.icon, side, side, m_colour));
        drawText(
            *m_name, {kind.name, 0.36, AppTheme::GREY_DARK, false, true}, int(2 * radius)); // clear of its neighbours
    }

    const auto place = [&centre](Picture& picture, double y) {
        picture.setPosition(int(centre.x() - picture.width() / 2), int(y));
        return picture.y() + picture.height();
    };
    const double below = place(*m_amount, centre.y() - m_amount->height() / 2);
    place(*m_percent, m_amount->y() - Config::DOUBLE_MARGIN() - m_percent->height());
    place(*m_maximum, below);
    const double end = centre.y() + radius + Config::MARGIN();
    place(*m_icon, end - 0.7 * side);
    place(*m_name, end + 0.3 * side + Config::DOUBLE_MARGIN());
}

void ItemVerificationLimit::dispose()
{
    for (const auto& picture : {m_percent, m_amount, m_maximum, m_name})
        UI::destroy(picture);
}
