#include "gui/list/renderers/UserListRenderer.h"

#include "gui/lightbox/UI.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/users/UserView.h"

#include <numbers>

namespace {
constexpr const char* avatarField = "avatarURL";
constexpr double rimAngle = 32 * std::numbers::pi / 180; // below the horizontal, where the presence stands

int radius() { return int(0.46 * Config::FINGER_SIZE()); }
double lineSize() { return 0.24 * Config::FINGER_SIZE(); }

struct Presence {
    const char* status;
    Rgb colour;
};
constexpr Rgb online = 0x88C927;
constexpr Presence presences[] = {{"away", 0xF39C12}, {"dnd", 0xDA2E22}};

constexpr IconId ratings[]
    = {IconId::PayRating1, IconId::PayRating2, IconId::PayRating3, IconId::PayRating4, IconId::PayRating5};

void drawDisc(Graphics& graphics, QPointF centre, double discRadius, Rgb colour)
{
    graphics.beginFill(colour);
    graphics.drawCircle(centre.x(), centre.y(), discRadius);
    graphics.endFill();
}
}

int UserListRenderer::getHeight(ListItem&, int) { return int(1.35 * Config::FINGER_SIZE()); }

std::shared_ptr<Node> UserListRenderer::getView(ListItem& item, int height, int width, bool highlight)
{
    item.addImageFieldForLoading(avatarField);
    const auto view = TextRow::getView(item, height, width, highlight);
    item.setHitZones(std::exchange(m_zones, {}));
    return view;
}

UserListRenderer::Person UserListRenderer::personOf(const std::shared_ptr<UserVO>& user)
{
    return {.user = user, .name = user ? user->getDisplayName() : QString()};
}

void UserListRenderer::fill(const ListItem& item, int height, int width)
{
    const auto view = item.dataAs<UserView>();
    Person person = personOf(view ? view->userVO() : item.dataAs<UserVO>());
    person.picture = item.getLoadedImage(avatarField);
    addPerson(person, height, width);
}

// --- The parts ---

double UserListRenderer::textColumn(const Person& person) { return person.left + 2 * radius() + Config::MARGIN(); }

void UserListRenderer::addPerson(const Person& person, int height, int width)
{
    addAvatar(person, height);
    const auto name = addName(person, height, width);
    if (person.line.isEmpty())
        return;
    const auto line = addText({.text = person.line,
                                  .x = textColumn(person),
                                  .right = person.right,
                                  .size = lineSize(),
                                  .colour = person.lineColour},
        height, width);
    stack(*name, *line, height);
}

std::shared_ptr<TextField> UserListRenderer::addName(const Person& person, int height, int width)
{
    const auto name
        = addText({.text = person.name, .x = textColumn(person), .right = person.right, .colour = person.nameColour},
            height, width);
    mark(*name, person.searched);
    return name;
}

void UserListRenderer::stack(Node& upper, Node& lower, int height)
{
    upper.setY(int((height - upper.height() - lower.height()) / 2));
    lower.setY(upper.y() + upper.height());
}

void UserListRenderer::addAvatar(const Person& person, int height)
{
    const int side = 2 * radius();
    const QPointF corner(person.left, int((height - side) / 2));
    const QString letter = person.name.left(1).toUpper();
    const bool hasLetter = AppTheme::isLetterSupported(letter);
    std::shared_ptr<Node> avatar;
    if (person.icon == IconId::None && person.picture && !person.picture->isDisposed()) {
        const auto circle = make<Sprite>();
        ImageManager::drawGraphicCircleImage(circle->graphics(), radius(), person.picture);
        avatar = circle;
    } else if (person.icon == IconId::None && hasLetter) {
        avatar = make<Picture>(UI::renderLetterAvatar(
            letter, 0.4 * Config::FINGER_SIZE(), radius(), AppTheme::getColorFromPallete(person.name)));
    } else {
        avatar = make<Picture>(makeIcon(person.icon == IconId::None ? IconId::EmptyAvatar : person.icon, side, side));
    }
    avatar->setPosition(corner.x(), corner.y());
    add(avatar);
    if (!person.user)
        return;
    addMarks(*person.user, corner);
    addPresence(person.user->uid(), corner + QPointF(radius(), radius()));
}

void UserListRenderer::addMarks(const UserVO& user, QPointF corner)
{
    std::vector<IconId> marks;
    if (UsersManager::checkForToad(user.uid()))
        marks.push_back(IconId::ToadIcon);
    else if (user.missMV())
        marks.push_back(IconId::CrownIcon);
    if (user.payRating() > 0)
        marks.push_back(ratings[std::min<std::size_t>(user.payRating(), std::size(ratings)) - 1]);
    if (user.banRavloVO())
        marks.push_back(IconId::JailIcon);
    for (const IconId mark : marks) {
        const auto picture = make<Picture>(makeIcon(mark, 2 * radius(), 2 * radius()));
        picture->setPosition(corner.x(), corner.y());
        add(picture);
    }
}

void UserListRenderer::addPresence(const QString& uid, QPointF centre)
{
    // Who is on the screen is watched from now on.
    UsersManager::registrateUserUID(uid);
    const auto status = UsersManager::isOnline(uid);
    if (!status || !status->online)
        return;
    const auto found = std::find_if(
        std::begin(presences), std::end(presences), [&](const Presence& one) { return status->status == one.status; });
    const int outer = int(0.22 * radius());
    const QPointF place = centre + QPointF(std::cos(rimAngle), std::sin(rimAngle)) * radius();
    const auto dot = make<Sprite>();
    drawDisc(dot->graphics(), place, outer, AppTheme::WHITE);
    drawDisc(dot->graphics(), place, int(0.8 * outer), found == std::end(presences) ? online : found->colour);
    add(dot);
}

// --- What stands beside ---

int UserListRenderer::sectionHeight() { return int(0.6 * Config::FINGER_SIZE()); }

void UserListRenderer::addSectionTitle(const QString& title, int height, int width)
{
    addText({.text = title, .size = lineSize(), .colour = AppTheme::GREY_MEDIUM}, height, width);
}

double UserListRenderer::addPill(const QString& text, Rgb colour, Rgb textColour, int height, int width)
{
    const auto label = addText({.text = text, .size = lineSize(), .colour = textColour}, height, width);
    const double pillHeight = int(0.55 * Config::FINGER_SIZE());
    const double pillWidth = int(label->textWidth() + pillHeight);
    const double x = width - Config::DOUBLE_MARGIN() - pillWidth;
    label->setX(x + int((pillWidth - label->textWidth()) / 2) - 2);
    const auto pill = make<Sprite>();
    pill->graphics().beginFill(colour);
    pill->graphics().drawRoundRect(x, int((height - pillHeight) / 2), pillWidth, pillHeight, pillHeight);
    pill->graphics().endFill();
    add(pill);
    add(label); // on top
    return pillWidth;
}

void UserListRenderer::addZone(const QString& type, double x, double width, int height)
{
    m_zones.push_back({.type = type, .x = int(x), .y = 0, .width = int(width), .height = height});
}
