/*
 * Draws a ban in up to three lines, or a section title on a coloured ground. fill chooses by the
 * type of the row's data, and getHeight has to make the same distinction. Within a ban the texts
 * at the right are placed first, because the room they report limits the name and the reason to
 * their left.
 */
#include "gui/list/renderers/ListBanUserRenderer.h"

#include "data/SectionTitle.h"
#include "data/paidBan/PaidBanReasons.h"
#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr Rgb sectionGround = AppTheme::GREY_MEDIUM;
constexpr Rgb greyText = 0x878787;
constexpr Rgb activeStatus = 0x0099CC;
constexpr Rgb activePrice = 0x6DB149;
constexpr Rgb noName = 0xEEEEEE;

double textSize() { return 0.29 * Config::FINGER_SIZE(); }
int top() { return Config::fingers(0.16); }
double overlap() { return 0.054 * Config::FINGER_SIZE(); } // of one line by the next
}

int ListBanUserRenderer::getHeight(ListItem& item, int)
{
    return Config::fingers(item.dataAs<UserBanRavloVO>() ? 1.35 : 0.7);
}

void ListBanUserRenderer::fill(const ListItem& item)
{
    if (const auto ban = item.dataAs<UserBanRavloVO>())
        addBan(*ban);
    else if (const auto section = item.dataAs<SectionTitle>())
        addSection(section->title);
}

void ListBanUserRenderer::addSection(const QString& title)
{
    const auto ground = make<Sprite>();
    ground->graphics().fillRect(0, 0, width(), height(), sectionGround);
    add(ground);
    addText({.text = title, .size = textSize(), .colour = AppTheme::WHITE});
}

double ListBanUserRenderer::addAtRight(const QString& text, double size, Rgb colour, double y)
{
    // The text is added first, as its width decides where it starts. In a row of 1000 with a
    // margin of 10, a text of 100 starts at 888, and 120 is reported as taken.
    const auto field = addText({.text = text, .size = size, .colour = colour});
    field->setPosition(width() - Config::MARGIN() - field->textWidth() - 2, y);
    return field->textWidth() + 2 * Config::MARGIN();
}

void ListBanUserRenderer::addBan(const UserBanRavloVO& ban)
{
    const Person person = personOf(ban.user());
    addAvatar(person);
    const double left = textColumn(person);
    // NaN stands for a ban without an end; such a row gets neither a date nor a status line.
    const bool hasEnd = !std::isnan(ban.canceled);
    // The end is in seconds and the clock in milliseconds, hence the factor of 1000.
    const bool isActive = hasEnd && ban.canceled * 1000 > double(Clock::unixMilliseconds());

    const QString price = Convert::numberText(PaidBan::getBanCost(ban, PaidBan::BUY_BAN)) + ' '
        + PaidBan::getCurrency(PaidBan::BUY_BAN);
    const double priceRoom = addAtRight(price, textSize(), isActive ? activePrice : greyText, top());
    const auto name
        = addText({.text = person.name, .x = left, .right = priceRoom, .size = textSize(), .colour = AppTheme::BLACK});
    name->setY(top());
    // An empty name is replaced by a pale bar. The empty field still supplies the height: at 16
    // with a height of 24 its middle is 28, so a bar of 16 starts at 20.
    if (person.name.isEmpty()) {
        const auto bar = make<Sprite>();
        const int barHeight = Config::fingers(0.21);
        const int middle = int(name->y() + name->height() / 2);
        bar->graphics().fillRect(left, middle - barHeight / 2, Config::fingers(2.4), barHeight, noName);
        add(bar);
    }

    // Lines are pulled together by the overlap, so the second depends on the real height of the
    // name's field.
    const double second = int(name->y() + name->height() - overlap());
    // Without a date the reason may run up to the right margin.
    double dateRoom = Config::MARGIN();
    if (hasEnd) {
        const auto end = QDateTime::fromMSecsSinceEpoch(Convert::toInt64(ban.canceled * 1000));
        dateRoom = addAtRight(Lang::textTill.text() + ' ' + DateUtils::getComfortDateRepresentation(end, false),
            0.8 * textSize(), greyText, second);
    }
    const auto reason = addText({.text = PaidBanReasons::getReason(ban.reason),
        .x = left,
        .right = dateRoom,
        .size = 0.8 * textSize(),
        .colour = greyText});
    reason->setY(second);
    // The third line hangs from the reason's field, which must therefore be placed already.
    if (hasEnd)
        addText({.text = isActive ? Lang::banActiveStatus : Lang::banOverStatus,
                    .x = left,
                    .size = 0.7 * textSize(),
                    .colour = isActive ? activeStatus : greyText})
            ->setY(int(second + reason->height() - overlap()));
}
