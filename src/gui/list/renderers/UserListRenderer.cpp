/*
 * Draws a person's row: the avatar at the left, the name beside it and, if there is one, a second
 * line below. getView fetches the picture and lets TextRow::getView prepare the sprite and call
 * fill, which adds the parts. Picture and hit zones travel through members, because fill receives
 * only the item; both are reset once the row is done. Subclasses fill a Person and pass it to
 * addPerson, or use the single parts.
 */
#include "gui/list/renderers/UserListRenderer.h"

#include "gui/components/PersonAvatar.h"
#include "gui/list/ListItem.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "vo/users/UserView.h"

namespace {
constexpr const char* avatarField = "avatarURL";

int radius() { return Config::fingers(0.46); }
}

int UserListRenderer::getHeight(ListItem&, int) { return Config::fingers(1.35); }

std::shared_ptr<Node> UserListRenderer::getView(ListItem& item, int height, int width, bool highlight)
{
    item.addImageFieldForLoading(avatarField);
    m_picture = item.getLoadedImage(avatarField);
    const auto view = TextRow::getView(item, height, width, highlight);
    // Dropped so that the renderer neither keeps the image alive nor shows it in another person's
    // row.
    m_picture = nullptr;
    // The exchange leaves an empty list behind; otherwise the zones of one row would pile up in
    // the next.
    item.setHitZones(std::exchange(m_zones, {}));
    return view;
}

UserListRenderer::Person UserListRenderer::personOf(const std::shared_ptr<UserVO>& user)
{
    return {.user = user, .name = user ? user->getDisplayName() : QString()};
}

void UserListRenderer::fill(const ListItem& item)
{
    const auto view = item.dataAs<UserView>();
    // The data may be a view around a user or the user itself. If it is neither, the row gets an
    // empty name and no marks.
    addPerson(personOf(view ? view->userVO() : item.dataAs<UserVO>()));
}

// --- The parts ---

double UserListRenderer::textColumn(const Person& person) { return person.left + 2 * radius() + Config::MARGIN(); }

void UserListRenderer::addPerson(const Person& person)
{
    addAvatar(person);
    const auto name = addName(person);
    if (person.line.isEmpty())
        return;
    const auto line = addText({.text = person.line,
        .x = textColumn(person),
        .right = person.right,
        .size = smallSize(),
        .colour = person.lineColour});
    // addText centred each text by itself, so the pair has to be placed anew or the two would
    // overlap.
    stack(*name, *line);
}

std::shared_ptr<TextField> UserListRenderer::addName(const Person& person)
{
    const auto name
        = addText({.text = person.name, .x = textColumn(person), .right = person.right, .colour = person.nameColour});
    mark(*name, person.searched);
    return name;
}

void UserListRenderer::addAvatar(const Person& person)
{
    const auto avatar = PersonAvatar::draw({
        .radius = double(radius()),
        .picture = m_picture,
        .name = person.name,
        .icon = person.icon,
        .marksOf = person.user,
        .presenceOf = person.user && !Auth::blocked().contains(person.user->uid()) ? person.user->uid() : QString(),
    });
    avatar->setPosition(person.left, int((height() - 2 * radius()) / 2));
    add(avatar);
}

// --- What stands beside ---

int UserListRenderer::sectionHeight() { return Config::fingers(0.6); }

void UserListRenderer::addSectionTitle(const QString& title)
{
    addText({.text = title, .size = smallSize(), .colour = AppTheme::GREY_MEDIUM});
}

void UserListRenderer::addZone(const QString& type, double x, double width)
{
    // Takes the height of the row being drawn, so zones have to be added from within fill.
    m_zones.push_back({.type = type, .x = int(x), .y = 0, .width = int(width), .height = height()});
}
