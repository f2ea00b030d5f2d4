#include "gui/chat/QuestionPanel.h"

#include "Config.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/stickerManager/StickerManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/showProfile.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "utils/TextFieldSettings.h"
#include "utils/TextUtils.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/LinkVO.h"

#include <cmath>

namespace {
constexpr Rgb dateColour = 0x8791AA;
constexpr Rgb linkColour = 0x3498DB;
constexpr Rgb linkGround = 0xE7F0FF;
constexpr double edgeAlpha = 0.1;
constexpr double fadeTime = 0.2;
constexpr double foldTime = 0.3;
constexpr int leastWay = 3; // pixels: less is not worth folding

double finger() { return Config::FINGER_SIZE(); }
int avatarSide() { return Config::fingers(0.66); }
int padding() { return int(0.8 * Config::DOUBLE_MARGIN()); }
int mostText() { return 3 * Config::FINGER_SIZE(); } // more of it scrolls
int firstLine() { return int(1.6 * Config::MARGIN()); }
int textX() { return avatarSide() + 2 * padding(); }
double textSize() { return 0.3 * finger(); }
double labelSize() { return 0.18 * finger(); }
int stickerSide() { return Config::fingers(1.5); }

// A part of a question is a text or a whole structured message; stickers are all that it may be.
int stickerIn(const QString& text)
{
    const QJsonObject payload = ChatSystemMsgVO::read(text);
    if (payload["type"] != QLatin1String(ChatSystemMsgVO::TYPE_STICKER))
        return 0;
    // The number before the first comma: "12,5" gives 12. What is not a number gives 0, as does a
    // message of another type.
    return Convert::toText(payload["additionalData"]).section(',', 0, 0).toInt();
}

QString tipsOf(const QuestionVO& question, const QString& currency)
{
    return Convert::numberText(question.tipsAmount()) + ' ' + currency;
}

void place(Node& picture, double x, double y) { picture.setPosition(int(x), int(y)); }
}

int QuestionPanel::minHeight() { return Config::fingers(1.17); }

void QuestionPanel::construct()
{
    Sprite::construct();
    m_avatar = make<CircleAvatar>();
    place(*m_avatar, 0.23 * finger(), padding());
    m_text = make<ScrollPanel>();
    m_text->setBackground(false);
    m_text->view()->setX(textX());
    m_date = make<Picture>();
    m_date->setX(textX());
    m_reward = make<Picture>();
    for (const std::shared_ptr<Node>& part : {std::shared_ptr<Node>(m_avatar), std::shared_ptr<Node>(m_text->view()),
             std::shared_ptr<Node>(m_date), std::shared_ptr<Node>(m_reward)})
        addChild(part);
}

// --- Drawing ---

void QuestionPanel::draw(const std::shared_ptr<QuestionVO>& question, int width, const StandIn& standIn)
{
    // A width of 0 means nothing has been drawn yet; only that first drawing fades in.
    const bool isFirst = m_width == 0;
    // A fold under way would go on setting heights meant for the old question. m_isMoving is
    // cleared as well, because toggle() refuses to work while it is set.
    Tween::stop(this);
    m_isMoving = false;
    m_question = question;
    m_width = width;
    m_standInText = standIn.text.isEmpty() ? Lang::questionNoMoreExist.text() : standIn.text;
    if (question) {
        m_user = UserUse(question->user());
        m_isSecret = m_isSecret || question->incognito();
    } else if (standIn.user) {
        m_user = UserUse(standIn.user);
        m_isSecret = standIn.incognito;
    }
    m_avatar->setData(m_user.get(), avatarSide() / 2, {.secret = m_isSecret});
    // The order matters: the date's room depends on the reward's width, and the height measured
    // below needs the labels and the text.
    drawReward();
    drawDate();
    drawWhole();
    // With a limit of 300 and labels of 50, a text of 200 gives 250 and one of 500 gives 350, the
    // rest being scrolled. The next line keeps room for the avatar beside a short text.
    m_wholeHeight = std::min(mostText(), m_text->itemsHeight()) + heightOfLabels();
    m_wholeHeight = std::max(m_wholeHeight, avatarSide() + 2 * padding());
    m_isExpanded = true;
    setHeight(m_wholeHeight);
    if (m_isActive)
        m_text->enable();
    setAlpha(isFirst ? 0 : 1); // it may have been on its way
    if (isFirst)
        Tween::to(shared<Node>(this), {.time = fadeTime, .alpha = 1});
}

void QuestionPanel::update()
{
    const auto chat = ChatManager::getCurrentChat();
    // Uses the last width again, so a draw() with a real width has to come first.
    draw(chat ? chat->getQuestion() : nullptr, m_width, {});
}

int QuestionPanel::textWidth() const { return m_width - avatarSide() - 3 * padding(); }

void QuestionPanel::clearText()
{
    // The links store positions within the text's content, so they go together with it; otherwise
    // a tap could open a link that is no longer shown.
    m_links.clear();
    m_text->removeAllObjects();
    m_text->scrollToPosition(0);
}

// Texts of several parts flow together; stickers and links stand between them.
void QuestionPanel::drawWhole()
{
    clearText();
    int y = firstLine();
    if (!m_question) {
        addText(m_standInText, y);
        return;
    }
    // Collects text until a sticker interrupts it. The parts "a", "b", sticker, "c" give three
    // blocks: "a" and "b" on two lines, the sticker, then "c".
    QString text;
    for (const QuestionVO::Part& part : m_question->messages()) {
        if (!ChatSystemMsgVO::isIn(part.text)) {
            text += (text.isEmpty() ? "" : "\n") + part.text;
            continue;
        }
        const auto sticker = StickerManager::getLocalStickerVector(stickerIn(part.text), stickerSide(), stickerSide());
        // A structured part without a picture is passed over, and the text before and after it
        // runs on as one block.
        if (!sticker)
            continue;
        // Exchanging empties the collected text, so that what follows the sticker starts a block
        // of its own.
        y = addText(std::exchange(text, {}), y);
        y = addBlock(make<Picture>(sticker), y);
    }
    addText(text, y);
}

// Gives where the next block begins, as the two below.
int QuestionPanel::addText(const QString& text, int y)
{
    // A run of nothing but white space adds no block and leaves y alone. Trimming also drops the
    // line breaks next to a link, which stands apart anyway.
    const auto addPlain = [&](const QString& run) {
        if (!run.trimmed().isEmpty())
            y = addBlock(make<Picture>(TextUtils::createTextFieldData({
                             .text = run.trimmed(),
                             .width = double(textWidth()),
                             .align = Align::Left,
                             .fontSize = textSize(),
                             .wordWrap = true,
                             .textColor = AppTheme::BLACK,
                             .isTransparent = true,
                         })),
                y);
    };
    // The index just after the last link. Searching from there finds the second place when the
    // same link occurs twice. In a text of 20 characters with a link of 8 at index 5, the plain
    // runs are 0 to 4 and 13 to 19.
    int end = 0;
    for (const auto& link : LinkVO::find(text)) {
        if (link->shortLink.startsWith(QLatin1String("mailto:")))
            continue;
        const auto start = text.indexOf(link->text, end);
        addPlain(text.mid(end, start - end));
        y = addLink(link->text, link->shortLink, y);
        end = int(start + link->text.size());
    }
    addPlain(text.mid(end));
    return y;
}

int QuestionPanel::addLink(const QString& text, const QString& address, int y)
{
    const int inner = Config::fingers(0.16);
    const auto icon
        = make<Picture>(makeIcon(IconId::LinksIcon, Config::fingers(0.8), Config::fingers(0.25), linkColour));
    // The gaps left of the icon, between icon and label, and right of the label. With an inner gap
    // of 16 and an icon of 24 this is 72: a label 200 wide starts at 56, ends at 256 and leaves 16
    // in a chip of 272.
    const int besides = 3 * inner + int(icon->width());
    const auto label = make<Picture>(TextUtils::createTextFieldData({
        .text = text,
        .width = textWidth() - besides - 0.1 * finger(),
        .align = Align::Left,
        .fontSize = 0.28 * finger(),
        .wordWrap = true,
        .textColor = linkColour,
        .backgroundColor = linkGround,
    }));
    icon->setPosition(inner, int(1.1 * inner));
    label->setPosition(2 * inner + icon->width(), inner);
    const auto chip = make<Sprite>();
    chip->graphics().beginFill(linkGround);
    chip->graphics().drawRoundRect(0, 0, label->width() + besides, label->height() + 2 * inner, 0.2 * finger());
    chip->graphics().endFill();
    chip->addChild(icon);
    chip->addChild(label);
    // Recorded with the y at which the chip is about to be placed, since addBlock() returns the
    // one after it.
    m_links.push_back({.y = y, .height = int(chip->height()), .address = address});
    return addBlock(chip, y);
}

int QuestionPanel::addBlock(const std::shared_ptr<Node>& block, int y)
{
    block->setY(y);
    m_text->addObject(block);
    // Rounded up so that a fraction of a pixel cannot make blocks overlap: at y 16, a height of
    // 40.2 and a margin of 10 give 67.
    return y + int(std::ceil(block->height())) + Config::MARGIN();
}

void QuestionPanel::drawLine()
{
    // Clears the links too, so the folded line has none to tap. Stickers are left out, and parts
    // and line breaks are joined by spaces to keep it to one line.
    clearText();
    QString text = m_question ? QString() : m_standInText;
    if (m_question)
        for (const QuestionVO::Part& part : m_question->messages())
            if (!ChatSystemMsgVO::isIn(part.text))
                text += (text.isEmpty() ? "" : " ") + part.text;
    addBlock(make<Picture>(TextUtils::createTextFieldData({
                 .text = text.replace('\n', ' '),
                 .width = double(textWidth()),
                 .multiline = false,
                 .align = Align::Left,
                 .autoSize = AutoSize::None,
                 .fontSize = textSize(),
                 .textColor = AppTheme::BLACK,
                 .isTransparent = true,
                 .truncate = true,
             })),
        firstLine());
}

void QuestionPanel::drawReward()
{
    // Goes before the check, so that the reward of an earlier question does not stay when this one
    // has none.
    UI::replaceBitmap(*m_reward, nullptr);
    if (!m_question || !m_question->hasTips())
        return;
    const bool isPaid = m_question->isPaid();
    const TextFieldSettings text {
        .text = Lang::textReward + ':' + tipsOf(*m_question, m_question->tipsCurrency().toUpper())
            + (isPaid ? ' ' + Lang::textPaid : QString()),
        .color = isPaid ? 0x50B11Cu : 0xD92626u,
        .size = labelSize(),
    };
    m_reward->setBitmap(TextUtils::createbutton(text,
        {
            .backgroundColor = isPaid ? 0xD9FADEu : 0xFAE7E7u,
            .backgroundAlpha = 1,
            .sidePadding = double(int(0.85 * Config::MARGIN())),
            .verticalPadding = double(int(0.25 * Config::MARGIN())),
        }));
}

void QuestionPanel::drawDate()
{
    UI::replaceBitmap(*m_date, nullptr);
    if (!m_question)
        return;
    const auto asked = QDateTime::fromSecsSinceEpoch(m_question->createdTime());
    m_date->setBitmap(TextUtils::createTextFieldData({
        .text = Lang::asked + ' ' + DateUtils::getComfortDateRepresentationWithMinutes(asked),
        .width = m_width - m_reward->width() - 4 * padding() - avatarSide(),
        .align = Align::Left,
        .fontSize = labelSize(),
        .wordWrap = true,
        .textColor = dateColour,
        .isTransparent = true,
    }));
    m_reward->setX(int(m_date->x() + m_date->width() + padding()));
}

// Of the line with date and reward, and the gaps around it.
int QuestionPanel::heightOfLabels() const
{
    return int(std::max(m_reward->height(), m_date->height()) + 1.8 * padding());
}

void QuestionPanel::setHeight(double height)
{
    // Also runs at each step of the fold, so it works from the current height alone and starts
    // with clean graphics. m_isExpanded has to be set before the call, as it decides the size of
    // the text window.
    m_height = int(height);
    graphics().clear();
    graphics().fillRect(0, 0, m_width, m_height, AppTheme::WHITE);
    const double edge = 0.02 * finger();
    graphics().fillRect(0, m_height - edge, m_width, edge, AppTheme::BLACK, edgeAlpha);
    const double folded = m_isExpanded ? 0 : 0.17 * finger();
    // With labels of 40 and a finger of 100, an open panel of 300 gives the text 261. A folded one
    // of 117 gives it 95, including the extra 17.
    m_text->setWidthAndHeight(m_width - textX(), int(m_height - heightOfLabels() + 1 + folded));
    const double middle = m_height - heightOfLabels() / 2.0;
    m_reward->setY(int(middle - m_reward->height() / 2));
    m_date->setY(int(middle - m_date->height() / 2));
}

// --- Taps ---

void QuestionPanel::onTap(PointerEvent& event)
{
    const QPointF point = fromStage(event.stage);
    if (m_avatar->measure().contains(point))
        showAsker();
    else if (m_reward->measure().contains(point))
        DialogManager::alert({
            .title = Lang::information,
            .text = tipsOf(*m_question, m_question->tipsCurrency()) + Lang::textAdditionalTips,
        });
    else if (!m_isExpanded || !openLinkAt(event.stage))
        toggle();
}

bool QuestionPanel::openLinkAt(QPointF stage) const
{
    // Taken in the coordinates of the scrolled content, the ones the links were recorded in. Only
    // the height is compared, so a tap beside a chip in its row opens the link too.
    const double y = m_text->containerBox()->fromStage(stage).y();
    const auto link
        = std::ranges::find_if(m_links, [y](const Link& each) { return y > each.y && y < each.y + each.height; });
    if (link == m_links.end())
        return false;
    Application::openLink(link->address);
    return true;
}

void QuestionPanel::showAsker() const
{
    // A secret asker must not be revealed by a profile, and one's own is not opened from here.
    if (!m_user || m_isSecret || m_user->uid() == Auth::uid())
        return;
    showProfile(m_user.get());
}

void QuestionPanel::collapse()
{
    if (m_isExpanded)
        toggle();
}

// With a least height of 117, a whole height of 120 stays as it is and 121 can fold.
bool QuestionPanel::canFold() const { return m_wholeHeight - minHeight() > leastWay; }

void QuestionPanel::fold()
{
    if (!canFold())
        return;
    // Folds at once, without animation and without S_HEIGHT_CHANGE. The flag comes before
    // setHeight(), which reads it.
    m_isExpanded = false;
    m_text->disable();
    setHeight(minHeight());
    drawLine();
}

void QuestionPanel::toggle()
{
    if (m_isMoving || !canFold())
        return;
    m_isMoving = true;
    // Flipped at the start, so setHeight() uses the target's text window during the whole
    // movement.
    m_isExpanded = !m_isExpanded;
    if (m_isExpanded)
        drawWhole();
    else
        m_text->disable();
    Tween::number(this, m_height, m_isExpanded ? m_wholeHeight : minHeight(),
        {.time = foldTime, .onEnd = bind<&QuestionPanel::onToggled>(this)}, bind<&QuestionPanel::setHeight>(this));
}

void QuestionPanel::onToggled()
{
    m_isMoving = false;
    // The state may have changed during the movement: a panel deactivated meanwhile must not start
    // to scroll.
    if (!m_isExpanded)
        drawLine();
    else if (m_isActive)
        m_text->enable();
    S_HEIGHT_CHANGE.invoke();
}

// --- Life ---

void QuestionPanel::activate()
{
    // Remembered for draw() and onToggled(), which turn scrolling on later if the panel is active
    // by then.
    m_isActive = true;
    if (m_isExpanded)
        m_text->enable();
    PointerManager::addTap(this, bind<&QuestionPanel::onTap>(this));
}

void QuestionPanel::deactivate()
{
    m_isActive = false;
    m_text->disable();
    PointerManager::removeTap(this, bind<&QuestionPanel::onTap>(this));
}

void QuestionPanel::dispose()
{
    deactivate();
    // Stops the fold before the parts go, as a further step would call setHeight() and use the
    // text panel after its disposal.
    Tween::stop(this);
    m_avatar->dispose();
    m_text->dispose();
    UI::destroy(m_date);
    UI::destroy(m_reward);
    removeFromParent();
}
