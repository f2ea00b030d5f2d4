/*
 * Draws the card of a found contact: avatar, name, login with phone number, a logo mark, and a
 * pencil that lets the user name somebody who has no name. The paths that change what is shown end
 * in redraw(), which paints the texts and avatar at once from the stored contact and size, then
 * asks for the picture. When that comes, onAvatar() paints the avatar again. A name given by the
 * user is kept with the uid it belongs to and goes before the contact's own. The card reacts to
 * presses between activate() and deactivate().
 */
#include "screens/phoneSearch/UserSearchResult.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/PersonAvatar.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/isolated.h"
#include "vo/users/ContactVO.h"

namespace {
constexpr Rgb titleColour = MainColors::DARK_BLUE;
const QString loginColour = QStringLiteral("#d92626");
const QString phoneColour = QStringLiteral("#93a2ae");

int radius() { return Config::fingers(0.4); }
int titleSize() { return Config::fingers(0.36); }
int subtitleSize() { return Config::fingers(0.27); }
int markSide() { return Config::fingers(0.28); }
int pencilHeight() { return Config::fingers(0.35); }
int textX() { return 2 * radius() + 2 * Config::MARGIN(); }

// The text is escaped because the subtitle is drawn as HTML: a login with "<" in it would
// otherwise be read as markup.
QString coloured(const QString& text, const QString& colour)
{
    return QStringLiteral("<font color='") + colour + QStringLiteral("'>") + text.toHtmlEscaped()
        + QStringLiteral("</font>");
}
}

void UserSearchResult::construct()
{
    Sprite::construct();
    m_person = make<Sprite>();
    m_person->setChildrenTakePointer(false);
    m_avatar = make<Sprite>();
    m_title = make<Picture>();
    m_subtitle = make<Picture>();
    m_mark = make<Picture>(makeIcon(IconId::IconLogoCircle, markSide(), markSide()));
    m_pencil = make<IconButton>(IconId::EditIcon, pencilHeight());
    // Widens the touch area to a full finger while the icon stays small: with a finger of 80 and
    // an icon of 36, each side gets 22 more.
    const int margin = (Config::FINGER_SIZE() - pencilHeight()) / 2;
    m_pencil->setOverflow(margin, margin, margin, margin);
    m_pencil->tapCallback = bind<&UserSearchResult::editName>(this);
    for (const auto& part : Nodes {m_avatar, m_title, m_subtitle})
        m_person->addChild(part);
    addChild(m_person);
    // The mark and the pencil stay outside m_person, the node that listens for presses, so that a
    // tap on the pencil does not count as a tap on the person.
    addChild(m_mark);
    addChild(m_pencil);
}

QString UserSearchResult::shownName() const
{
    if (!m_contact)
        return "";
    // The uid is compared each time, so a name given to one person does not show on the card of
    // the next.
    return m_contact->uid() == m_namedUid ? m_givenName : m_contact->name();
}

void UserSearchResult::giveName(const QString& uid, const QString& name)
{
    // The card holds one given name at a time: naming a second person replaces the first. clean()
    // leaves it alone, so the same person found again still has it.
    m_namedUid = uid;
    m_givenName = name;
    redraw();
}

void UserSearchResult::draw(const std::shared_ptr<ContactVO>& contact, int width, int height)
{
    m_contact = contact;
    m_width = width;
    m_height = height;
    redraw();
}

void UserSearchResult::redraw()
{
    // Must come before m_url is cleared, as the old address tells which load to cancel.
    ImageManager::cancelLoad(m_url, bind<&UserSearchResult::onAvatar>(this));
    m_image.release();
    m_url = QString();
    // Without a contact there is nothing to draw from; the texts drawn earlier keep their bitmaps
    // until dispose() takes them away.
    if (!m_contact)
        return;
    drawTexts();
    // Drawn without a picture first, so that the card is complete while the picture loads, or when
    // there is none.
    drawAvatar();
    m_url = m_contact->avatarURL();
    if (!m_url.isEmpty())
        ImageManager::loadImage(m_url, bind<&UserSearchResult::onAvatar>(this));
}

void UserSearchResult::onAvatar(const QString& url, ImageUse& image, bool success)
{
    // An answer for an address the card has moved on from is dropped. After a failure the avatar
    // drawn by redraw() stays.
    if (url != m_url || !success)
        return;
    // The member has to hold the image as long as the avatar shows it; the next redraw() releases
    // it.
    m_image = std::move(image);
    drawAvatar();
}

void UserSearchResult::drawAvatar()
{
    m_avatar->removeChildren();
    m_avatar->addChild(PersonAvatar::draw({
        .radius = double(radius()),
        .picture = m_image.bitmap(),
        .name = shownName(),
        .letterSize = double(titleSize()),
    }));
    m_avatar->setY(int(m_height / 2 - radius()));
}

void UserSearchResult::drawTexts()
{
    const int margin = Config::MARGIN();
    const QString name = shownName();
    const bool hasName = !name.isEmpty();
    // What is left between the avatar and the mark, less the pencil's place when it is needed.
    // With a width of 600, radius 40, margin 10 and mark 28 a name gets 462: it starts at 100 and
    // ends at 562, one margin before the mark. A pencil 35 wide leaves 417.
    const double room = m_width - markSide() - 2 * radius() - 3 * margin - (hasName ? 0 : m_pencil->width() + margin);
    UI::replaceBitmap(*m_title,
        TextUtils::createTextFieldData({
            .text = hasName ? name : Lang::nameNotSet,
            .width = room,
            .multiline = false,
            .align = Align::Left,
            .fontSize = double(titleSize()),
            .textColor = titleColour,
            .truncate = true,
        }));
    QString details = coloured(isolated(m_contact->orbifynName()) + ' ', loginColour);
    // A contact without a number shows the login alone.
    if (const double phone = m_contact->getPhone(); phone > 0)
        details += coloured('+' + Convert::numberText(phone), phoneColour);
    UI::replaceBitmap(*m_subtitle,
        TextUtils::createTextFieldData({
            .text = details,
            .width = double(m_width - markSide() - textX()),
            .multiline = false,
            .align = Align::Left,
            .fontSize = double(subtitleSize()),
            .isHtml = true,
        }));
    const int lines = titleSize() + subtitleSize() + margin;
    const int top = (m_height - lines) / 2;
    m_title->setPosition(textX(), top);
    // Set by its lower edge, half a margin below the block of lines, so its height may vary
    // without moving that edge.
    m_subtitle->setPosition(textX(), top + lines - m_subtitle->height() + margin / 2);
    m_mark->setPosition(m_width - markSide(), (m_height - markSide()) / 2);
    // The pencil goes as soon as there is a name, also one given a moment ago, since giveName()
    // redraws through here.
    m_pencil->setVisible(!hasName);
    m_pencil->setPosition(
        m_title->x() + m_title->width() + margin, int(top + (m_title->height() - m_pencil->height()) / 2));
}

void UserSearchResult::editName()
{
    const auto data = make<DialogData>();
    data->title = Lang::enterName;
    data->buttons = {Lang::confirm};
    // The uid is taken when the dialog opens: the card may show somebody else by the time of the
    // answer, and the name must still go to the one it was meant for. The shared pointer keeps the
    // card alive until then.
    data->callback = [self = shared(this), uid = m_contact->uid()](
                         int button, const QString& name) { self->onNamed(uid, button, name); };
    DialogManager::showDialog(Screens::EditUserNameDialog, data);
}

void UserSearchResult::onNamed(const QString& uid, int button, const QString& name)
{
    // Any other button, or a name of nothing but spaces, changes nothing.
    if (button == 1 && !name.trimmed().isEmpty())
        giveName(uid, name.trimmed());
}

void UserSearchResult::clean()
{
    m_contact = nullptr;
    // The owner has to set tap again before the card is used for another contact.
    tap = {};
    redraw();
}

void UserSearchResult::activate()
{
    PointerManager::addDown(m_person.get(), bind<&UserSearchResult::onPress>(this));
    m_pencil->activate();
}

void UserSearchResult::deactivate()
{
    PointerManager::removeDown(m_person.get(), bind<&UserSearchResult::onPress>(this));
    m_pencil->deactivate();
}

void UserSearchResult::dispose()
{
    // Listeners go first, then the contact and the picture load, and the bitmaps of the texts
    // last.
    deactivate();
    clean();
    m_pencil->dispose();
    UI::replaceBitmap(*m_title, nullptr);
    UI::replaceBitmap(*m_subtitle, nullptr);
}
