/*
 * Shows one gift as a full-screen card: gradient and confetti behind, the gift's picture in the
 * upper corner, and a centred column from the title down to the closing button. The nodes are made
 * once in createView(); initScreen() then takes the gift and writes the texts. Each drawView()
 * paints the background, stacks the column and only then fits the picture, because the picture's
 * room depends on where the title ended up.
 */
#include "screens/gifts/GiftInfoScreen.h"

#include "Config.h"
#include "data/GiftData.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/CircleAvatar.h"
#include "gui/lightbox/UI.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Picture.h"
#include "sys/Gifts.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/assets/makeIcon.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "type/GiftType.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/screen/GiftScreenData.h"

namespace {
constexpr double confettiAlpha = 0.3;
constexpr double giftTint = 0.2;
constexpr Rgb badgeText = 0xFFD9DA;

int finger() { return Config::FINGER_SIZE(); }
int avatarRadius() { return Config::fingers(0.8); }
int pictureSide() { return Config::fingers(4.5); }
// The share of its height that lies above the screen's upper edge; placeGift() counts only the
// other 0.9 as taking up room.
constexpr double cutAtTop = 0.1; // of the picture
int margin() { return Config::DOUBLE_MARGIN(); }
}

void GiftInfoScreen::createView()
{
    BaseScreen::createView();
    m_confetti = make<Picture>();
    m_confetti->setAlpha(confettiAlpha);
    m_picture = make<Picture>();
    m_title = UIFactory::createParagraph(0.36, AppTheme::WHITE);
    m_name = UIFactory::createParagraph(0.4, AppTheme::WHITE);
    m_comment = UIFactory::createParagraph(0.36, AppTheme::WHITE);
    m_contact = make<Picture>();
    m_avatar = make<CircleAvatar>(true);
    m_done = make<BitmapButton>();
    m_done->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_done->setDownScale(1);
    // close() is static, so the button needs no bound object.
    m_done->tapCallback = &GiftInfoScreen::close;
    const std::shared_ptr<Node> bottomToTop[] {
        m_confetti, m_picture, m_title, m_name, m_contact, m_comment, m_avatar, m_done};
    for (const auto& part : bottomToTop)
        _view->addChild(part);
}

void GiftInfoScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    const auto shown = dataAs<GiftScreenData>();
    // Without a gift this stays null: an error is reported, the screen closes, and drawView()
    // draws nothing.
    m_gift = shown ? shown->gift : nullptr;
    if (m_gift) {
        fill();
        return;
    }
    ApplicationErrors::add("empty giftData");
    close();
}

void GiftInfoScreen::close() { ServiceScreenManager::closeView(); }

void GiftInfoScreen::fill()
{
    m_title->setText(title());
    m_comment->setText(m_gift->comment);
    m_done->setBitmapData(
        TextUtils::createbutton({.text = Lang::done, .color = AppTheme::WHITE, .size = 0.35 * finger()},
            {.backgroundAlpha = 0, .sidePadding = 0.8 * finger(), .outlineColor = AppTheme::WHITE}),
        true);
    // Somebody in a group may have been given it: then only the gift itself is known.
    if (!m_gift->user)
        return;
    // A secret receiver is hidden in three places: the name here, the avatar by its flag, and
    // contact(), which then returns nothing.
    m_name->setText(m_gift->recieverSecret ? Lang::textIncognito.text() : m_gift->user->getDisplayName());
    m_avatar->setData(m_gift->user, avatarRadius(), {.secret = m_gift->recieverSecret, .showJail = false});
    // contact() reads m_gift->user, so it may be called only past the check above. When it is
    // empty, m_contact gets no bitmap and stack() leaves out both the badge and its gap.
    if (!contact().isEmpty())
        m_contact->setBitmap(TextUtils::createbutton({.text = contact(), .color = badgeText, .size = 0.22 * finger()},
            {.backgroundColor = AppTheme::RED_MEDIUM,
                .backgroundAlpha = 1,
                .sidePadding = 0.2 * finger(),
                .verticalPadding = 0.03 * finger()}));
}

QString GiftInfoScreen::title() const
{
    // Only GIFT_X passes its currency on; for other types signBefore() gets a null string.
    const QString currency = m_gift->type == GiftType::GIFT_X ? m_gift->currency : QString();
    return LangManager::replace(Lang::regExtValue, Lang::youWerePraisedAndSendGift,
        {Convert::numberText(m_gift->getValue()), Amounts::signBefore(currency)});
}

QString GiftInfoScreen::contact() const { return m_gift->recieverSecret ? QString() : m_gift->user->contact(); }

void GiftInfoScreen::drawBackground()
{
    const Gifts::Colours colours = Gifts::getColors(m_gift->type);
    Graphics& ground = _view->graphics();
    ground.clear();
    ground.beginLinearFill({0, 0}, QPointF(0, _height), {{colours.top, 1, 0}, {colours.bottom, 1, 1}});
    ground.drawRect(0, 0, _width, _height);
    ground.endFill();
    UI::replaceBitmap(*m_confetti, drawIcon(IconId::Confeti, _width, _height));
    // A type without an image leaves m_picture without a bitmap, and placeGift() then has nothing
    // to do.
    const auto icon = Gifts::getGiftImage(m_gift->type);
    if (!icon)
        return;
    m_picture->setBitmap(makeIcon(*icon, pictureSide(), pictureSide()));
    m_picture->setColour(ColourTransform::tint(colours.bottom, giftTint));
}

void GiftInfoScreen::drawView()
{
    if (_isDisposing || !m_gift)
        return;
    drawBackground();
    // The title's position is linear in the share of gaps, so two trial runs tell which share puts
    // it one margin below the screen's top. With a margin of 50, a title at -50 with full gaps and
    // at 250 with none gives (250 - 50) / (250 + 50) = 0.67. If full gaps fit, the result is
    // clamped to 1; if even no gaps fit, to 0. The third run sets the final positions.
    const double top = stack(1);
    const double withoutGaps = stack(0);
    stack(std::clamp((withoutGaps - margin()) / (withoutGaps - top), 0.0, 1.0));
    placeGift();
}

// From the bottom up, to the top of the title. On a phone that lies there is less room for the gaps.
double GiftInfoScreen::stack(double partOfGaps)
{
    double y = _height - Config::APPLE_BOTTOM_OFFSET() - 3 * Config::MARGIN();
    const auto skip = [&](double gap) { y -= partOfGaps * gap; };
    const auto put = [&](Node& part) {
        y -= part.height();
        part.setPosition(int((_width - part.width()) / 2), int(y));
    };
    put(*m_done);
    if (m_gift->comment.isEmpty()) {
        skip(1.5 * finger());
    } else {
        skip(0.5 * finger());
        // The width comes first, as wrapping decides the height. A comment over three fingers high
        // is clipped: with a height of 500 and room for 300, y first goes down by 200, then put()
        // takes off 500, so the column grows by 300 and the clipped 200 fall below.
        m_comment->setWidth(_width - 2 * margin());
        const double most = 3 * finger();
        const double cut = std::max(0.0, m_comment->height() - most);
        m_comment->setClip(QRectF(0, 0, m_comment->width(), most));
        y += cut;
        put(*m_comment);
    }
    skip(0.5 * finger());
    if (m_contact->bitmap()) {
        put(*m_contact);
        skip(Config::MARGIN());
    }
    if (m_gift->user) {
        m_name->setWidth(_width - 2 * margin());
        put(*m_name);
        skip(margin());
        y -= 2 * avatarRadius();
        m_avatar->setPosition(_width / 2 - avatarRadius(), y);
    }
    skip(2 * margin());
    m_title->setWidth(_width - 4 * margin());
    put(*m_title);
    return y;
}

// In the upper right corner, and never under the title: beside it there is less of the gift, above it a smaller one.
void GiftInfoScreen::placeGift()
{
    if (!m_picture->bitmap())
        return;
    // A scale left by an earlier draw would distort the height measured below.
    m_picture->setScale(1);
    const double room = (m_title->y() - margin()) / (1 - cutAtTop);
    // In portrait the picture shrinks until it ends a margin above the title. With the title at
    // 500 and a margin of 50, room is 450 / 0.9 = 500, of which 50 lie above the screen. It is not
    // enlarged beyond its own size.
    if (_width <= _height)
        m_picture->setScale(std::clamp(room / m_picture->height(), 0.0, 1.0));
    m_picture->setVisible(m_picture->height() > finger());
    const double x = _width - 0.8 * m_picture->width();
    // In landscape the picture keeps its size and moves aside instead: on a width of 1000, with
    // title text of 400 and a margin of 50, it starts at 750 or further right. In portrait x
    // decides, which leaves a fifth of the picture beyond the right edge.
    const double besideTitle = _width > _height ? (_width + m_title->textWidth()) / 2 + margin() : 0;
    m_picture->setPosition(int(std::max(x, besideTitle)), int(-cutAtTop * m_picture->height()));
}

void GiftInfoScreen::activateScreen()
{
    BaseScreen::activateScreen();
    m_done->activate();
}

void GiftInfoScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_done->deactivate();
}

void GiftInfoScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_avatar->dispose();
    m_done->dispose();
    for (const auto& picture : {m_confetti, m_contact})
        UI::destroy(picture);
}
