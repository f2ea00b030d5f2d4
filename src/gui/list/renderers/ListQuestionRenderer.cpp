/*
 * Draws one question, or the invitation to ask one when the uid is empty. getView clears and
 * refills the same two sprites for each row, after storing the row's size in m_width and m_height,
 * which the drawing methods read. In drawQuestion the things at the right come first, since they
 * decide how much width is left for the words. Touchable areas gather in m_zones and go to the
 * item at the end. The question itself keeps what must survive a redraw: whether its text has
 * smiles, and where its stamp lies.
 */
#include "gui/list/renderers/ListQuestionRenderer.h"

#include "Config.h"
#include "gui/components/PersonAvatar.h"
#include "gui/list/ContextCollectionBuilder.h"
#include "gui/list/List.h"
#include "gui/list/renderers/renderPaidStamp.h"
#include "gui/megaText/MegaText.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "utils/TextUtils.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/QuestionVO.h"

#include <QHash>
#include <QRandomGenerator>

#include <cmath>

namespace {
constexpr const char* avatarField = "avatarURL";
constexpr int longestWord = 16; // that usually ends a line

constexpr Rgb textColour = 0x42464A;
constexpr Rgb timeColour = AppTheme::GREY_MEDIUM;
constexpr Rgb quietColour = 0x8C939D;
constexpr Rgb linkColour = 0x0000EE;
constexpr Rgb rewardColour = 0xFF0000;
constexpr Rgb publicColour = 0x1168E9;
constexpr Rgb unreadColour = AppTheme::GREEN_MEDIUM;
constexpr Rgb pressedColour = AppTheme::GREY_LIGHT;
constexpr Rgb promotedColour = 0xF6F7F2;

struct PillColours {
    Rgb ground;
    Rgb text;
};
constexpr PillColours plainPill {0xEBF1F2, quietColour};
constexpr PillColours promotedPill {0xD8DBE0, 0x3F4656};

int margin() { return Config::MARGIN(); }
int rightMargin() { return Config::fingers(0.25); }
int radius() { return Config::fingers(0.46); }
int avatarX() { return 2 * margin(); }
int textX() { return avatarX() + 2 * radius() + margin(); }
int textSize() { return Config::fingers(0.24); }
int answersSize() { return Config::fingers(0.2); }
int smallSize() { return Config::fingers(0.18); }
int badgeLetter() { return Config::fingers(0.22); }
int badgeSide() { return int(1.65 * badgeLetter()); }

bool isPublic(const QuestionVO& question) { return question.type() == QuestionsManager::TYPE_PUBLIC; }

// The invitation is never promoted here, as it has no uid. Another question is when it is promoted
// itself, or when only questions with tips are shown and there is a last one with tips.
bool isPromoted(const QuestionVO& question)
{
    return !question.uid().isEmpty()
        && (QuestionsManager::isPromoted(question.uid())
            || (QuestionsManager::getShowTipsOnly() && !QuestionsManager::getLastTipsQUID().isEmpty()));
}

// Null: the line has no place at all.
QString authorOf(const QuestionVO& question)
{
    // The user's own question needs no name, so it gives null and the words move up to the middle.
    // Asked in secret, it says so instead.
    if (question.isMine())
        return question.incognito() ? Lang::secretTitle.text() : QString();
    if (!question.incognito())
        return question.title();
    const QString gender = Convert::toText(question.anonymData()["gender"]);
    // An unknown gender gives an empty text that isn't null: nothing is written, but the line
    // keeps its height. A gender of "male" becomes "Male".
    return gender.isEmpty() ? QStringLiteral("") : gender.left(1).toUpper() + gender.mid(1);
}

bool hasEnded(const QuestionVO& question) { return question.status() == "resolved" || question.status() == "closed"; }

QString answersOf(const QuestionVO& question)
{
    // Goes first, so that an ended question never shows a count of answers.
    if (hasEnded(question))
        return Lang::alreadyAnswered;
    if (isPublic(question))
        return question.answersCount() == 1 ? Lang::alreadyAnswering : Lang::noAswersYet;
    return LangManager::replace(Lang::regExtValue, Lang::alreadyAnsweringText,
        {QString::number(question.answersCount()), QString::number(question.answersMaxCount())});
}

bool leadsToAnswers(const QuestionVO& question)
{
    return question.isMine() && question.answersCount() > 0 && !hasEnded(question);
}

// Of a picture its title.
QString wordsOf(const QuestionVO& question)
{
    // A text that has no title in it as a system message is shown as it is.
    const QString title = Convert::toText(ChatSystemMsgVO::read(question.text())["title"]);
    return title.isEmpty() ? question.text() : title;
}

// Asked for with every row.
double rowHeight(int size)
{
    static QHash<int, double> known;
    // A new size starts at 0, which means not yet measured; the reference writes the result back
    // into the table. The measured field is thrown away, so later rows cost only a lookup.
    double& height = known[size];
    if (height == 0) {
        const auto field = make<TextField>();
        field->setAutoSize(AutoSize::Left);
        field->setFormat({.font = Config::defaultFontName, .size = double(size)});
        field->setText("A");
        height = field->height();
    }
    return height;
}
}

// What add needs to make one line of text. The defaults are those of a quiet line of normal size,
// and callers name only what differs.
struct ListQuestionRenderer::Line {
    QString text {};
    int size = textSize();
    Rgb colour = quietColour;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    double width = 0; // what is longer ends in dots; 0 = as long as it is
};

void ListQuestionRenderer::construct()
{
    m_view = make<Sprite>();
    m_row = make<Sprite>();
}

// The same for all questions, which is why heightKey can give one constant key. A height that
// depends on the item would need a key that does too.
int ListQuestionRenderer::getHeight(ListItem&, int) { return Config::fingers(1.7); }

std::vector<ContextAction> ListQuestionRenderer::getContextActions(const Object& record) const
{
    return ContextCollectionBuilder::forQuestion(record);
}

std::shared_ptr<Node> ListQuestionRenderer::getView(ListItem& item, int height, int width, bool highlight)
{
    m_width = width;
    m_height = height;
    m_view->removeChildren();
    // The sprites are used again for the next row, so both the children and the drawn shapes of
    // the last one must go first. An item without a question gives the empty view.
    m_row->removeChildren();
    m_row->graphics().clear();
    const auto question = item.dataAs<QuestionVO>();
    if (!question)
        return m_view;
    m_view->addChild(m_row);
    m_row->setAlpha(question->isRemoving ? 0.5 : 1);
    // Being pressed wins over being promoted.
    m_row->graphics().fillRect(0, 0, width, height,
        highlight                   ? pressedColour
            : isPromoted(*question) ? promotedColour
                                    : AppTheme::WHITE);
    if (question->uid().isEmpty()) {
        drawInvitation();
    } else {
        addAvatar(*question, item, int((height - 2 * radius()) / 2));
        drawQuestion(*question);
        const auto list = item.list();
        // The last row has no line below it; a row that belongs to no list gets one.
        if (!list || item.num() + 1 < int(list->data().size()))
            m_row->graphics().fillRect(0, height - 1, width, 1, 0, 0.1);
    }
    // Hands over the areas and leaves m_zones empty, or the next row would inherit them.
    item.setHitZones(std::exchange(m_zones, {}));
    return m_view;
}

// --- Drawing ---

std::shared_ptr<TextField> ListQuestionRenderer::add(const Line& line)
{
    const auto field = make<TextField>();
    field->setFormat({.font = Config::defaultFontName,
        .size = double(line.size),
        .colour = line.colour,
        .bold = line.bold,
        .italic = line.italic,
        .underline = line.underline});
    // The width must be set before the text is cut to it. Zero or less takes the other branch,
    // where the field grows with its text and nothing is cut.
    if (line.width > 0) {
        field->setWidth(line.width);
        field->setText(line.text);
        TextUtils::truncate(*field);
        field->setHeight(field->textHeight() + 4);
    } else {
        field->setAutoSize(AutoSize::Left);
        field->setText(line.text);
    }
    m_row->addChild(field);
    return field;
}

// Makes a child of its own, so the order of calls decides what it covers: a text meant to be seen
// on it has to be added later.
void ListQuestionRenderer::fillRound(
    double x, double y, double width, double height, double corner, Rgb colour, double alpha)
{
    const auto box = make<Sprite>();
    box->graphics().beginFill(colour, alpha);
    box->graphics().drawRoundRect(x, y, width, height, corner);
    box->graphics().endFill();
    m_row->addChild(box);
}

// The pill sits at the bottom and the line runs through its middle, so the avatar and title are
// centred in what is above that line. With a row of 170 and a pill of 40, the pill begins at 130,
// the line is at 150 and the avatar's middle is at 75.
void ListQuestionRenderer::drawInvitation()
{
    const bool isPromoting = !QuestionsManager::getLastTipsQUID().isEmpty();
    const PillColours colours = isPromoting ? promotedPill : plainPill;
    const QString names = QuestionsManager::getCategoriesFilterNames();
    const int pillHeight = int(rowHeight(answersSize())) + margin();
    const int pillY = m_height - pillHeight;
    const int middle = pillY + pillHeight / 2;
    if (isPromoting)
        m_row->graphics().fillRect(0, middle, m_width, m_height - middle, promotedColour);
    m_row->graphics().fillRect(0, middle, m_width, 1, 0, 0.1);

    const auto avatar = PersonAvatar::draw({.radius = double(radius()), .icon = IconId::RavloAvatar});
    avatar->setPosition(avatarX(), int((m_height - pillHeight / 2.0) / 2 - radius()));
    m_row->addChild(avatar);
    const auto title = add({.text = Lang::askNewQuestion, .colour = textColour, .width = double(m_width - textX())});
    title->setPosition(textX() - 2, int((m_height - pillHeight / 2.0 - title->height()) / 2));

    // Made before the pill, because the pill is as wide as this text and two margins. Therefore it
    // has to be added again once the pill is there.
    const auto hint = add({.text = names.isEmpty() ? Lang::answerGetRewards.text() : names,
        .size = answersSize(),
        .colour = colours.text,
        .width = m_width - 4 * margin() + 5.0});
    const int pillWidth = int(hint->textWidth()) + 2 * margin();
    const int pillX = (m_width - pillWidth) / 2;
    fillRound(pillX, pillY, pillWidth, pillHeight, pillHeight, colours.ground);
    m_row->addChild(hint); // on top
    hint->setPosition(pillX + margin() - 2, pillY + margin() / 2);
    m_zones.push_back(
        {.type = HitZoneType::QUESTION_INFO, .x = pillX, .y = pillY, .width = pillWidth, .height = pillHeight});
}

void ListQuestionRenderer::addAvatar(const QuestionVO& question, const ListItem& item, double y)
{
    // The incognito icon is only for other people's questions; the user sees his own avatar on a
    // question he asked in secret.
    const auto avatar = PersonAvatar::draw({
        .radius = double(radius()),
        .picture = item.getLoadedImage(avatarField),
        .name = question.title(),
        .icon = question.incognito() && !question.isMine() ? IconId::IncognitoAvatar : IconId::None,
        .letterSize = 0.5 * Config::FINGER_SIZE(),
        .marksOf = question.user(),
        .presenceOf = question.userUID(),
    });
    avatar->setPosition(avatarX(), y);
    m_row->addChild(avatar);
}

void ListQuestionRenderer::drawQuestion(QuestionVO& question)
{
    const auto time = add({.text
        = DateUtils::getComfortDateRepresentationWithMinutes(QDateTime::fromSecsSinceEpoch(question.createdTime())),
        .size = smallSize(),
        .colour = timeColour});
    time->setPosition(int(m_width - time->width() - rightMargin() + 2), margin());
    // From right to left: the badge gives the edge where the reward ends, and the reward gives
    // where it begins itself.
    const double reward = addReward(question, addUnread(question));
    // The words end before the reward or the time, whichever begins further left. With the reward
    // at 300, the time at 320, textX at 80 and a margin of 10, they have 210.
    const double width = std::min(reward, time->x()) - textX() - margin();

    const QString author = authorOf(question);
    const double authorHeight = rowHeight(textSize());
    const auto words = addText(question, width);
    const int wordsHeight = int(words->getTextField()->height());
    // Centres author, words and answers as one block; the height of the time stands for that of
    // the answers line. In a row of 170 with words of 40, a time of 20 and an author line of 30,
    // top is 40 and the words begin at 70. Without the author line they begin at 55.
    const double top = int((m_height - (wordsHeight + time->height() + authorHeight)) / 2);
    // A public question keeps the line even without an author, because its tag stands there.
    const bool hasLineAbove = !author.isNull() || isPublic(question);
    if (hasLineAbove)
        words->setY(top + authorHeight);
    else
        words->setY(int((m_height - (wordsHeight + time->height())) / 2));
    const double answersY = words->y() + wordsHeight;
    addAuthor(question, top, width);

    const bool isLink = leadsToAnswers(question);
    add({.text = answersOf(question),
            .size = answersSize(),
            .colour = isLink ? linkColour : quietColour,
            .underline = isLink,
            .width = width})
        ->setPosition(textX() - 2, answersY);
    // Last, so that the pale stamp lies over the texts.
    if (question.isMine() && question.hasTips() && question.isPaid())
        addPaidStamp(question);
}

// Puts the public tag first, if there is one, and the name after it. The width is that of the
// whole column, so what the tag took is subtracted for the name.
void ListQuestionRenderer::addAuthor(const QuestionVO& question, double y, double width)
{
    double x = textX();
    const double lineHeight = rowHeight(textSize());
    if (isPublic(question)) {
        const auto tag = add({.text = Lang::textQuestionTypePublic.text().toUpper(),
            .size = smallSize(),
            .colour = publicColour,
            .bold = true,
            .italic = true});
        const int boxHeight = Config::FINGER_SIZE_DOT_25();
        const int boxWidth = int(tag->textWidth()) + Config::FINGER_SIZE_DOT_25();
        const int boxY = int(y + (lineHeight - boxHeight) / 2);
        fillRound(x, boxY, boxWidth, boxHeight, Config::FINGER_SIZE_DOT_25(), publicColour, 0.1);
        tag->setPosition(int(x + (boxWidth - tag->width()) / 2), int(boxY + (boxHeight - tag->height()) / 2));
        x += boxWidth + margin();
    }
    const QString author = authorOf(question);
    if (author.isEmpty())
        return;
    // At least 1, since add takes 0 or less as no limit: a wide tag would otherwise let the name
    // run on over the time.
    const auto name = add({.text = author, .italic = question.isMine(), .width = std::max(1.0, width - (x - textX()))});
    name->setPosition(x - 2, y + lineHeight - name->height()); // some scripts are higher
}

// Two lines at most, with smiles as pictures.
std::shared_ptr<MegaText> ListQuestionRenderer::addText(QuestionVO& question, double width)
{
    const QString whole = wordsOf(question).left(QuestionsManager::LONGEST_TEXT);
    const auto text = make<MegaText>();
    MegaTextLook look {.width = int(width),
        .text = whole,
        .color = textColour,
        .size = textSize(),
        .smileColor = isPromoted(question) ? promotedColour : AppTheme::WHITE,
        .wasSmile = question.wasSmile};
    text->setText(look);
    // Kept in the question, 2 for smiles and 1 for none, and handed to setText when the question
    // is drawn again.
    question.wasSmile = text->getWasSmile() ? 2 : 1;
    const auto isTooLong = [&] { return text->getTextField()->lineCount() > 2; };
    if (isTooLong()) {
        const TextField& field = *text->getTextField();
        // Begins with what fitted on the first two lines, less three signs for the dots.
        qsizetype length = field.line(0).length + field.line(1).length - 3;
        int tries = 0;
        do { // the dots may take the last word to the next line, or a thousand signs that have no width
            // Steps back when the cut would fall inside a surrogate pair, which would leave half a
            // character before the dots.
            if (length > 0 && length < whole.size() && whole[length - 1].isHighSurrogate())
                --length;
            look.text = whole.left(length).trimmed() + "...";
            text->setText(look);
            // The first 17 passes take one sign each, enough for an ordinary last word. Then the
            // steps grow to 2, 3, 4 and so on, so a thousand signs without width are gone after 60
            // passes instead of a thousand, each of which lays out the text again.
            length -= std::max(1, ++tries - longestWord);
        } while (isTooLong() && length > 0);
    }
    text->render();
    text->setX(textX() - 2);
    m_row->addChild(text);
    return text;
}

double ListQuestionRenderer::addUnread(const QuestionVO& question)
{
    const double right = m_width - rightMargin();
    // Without a badge the reward may use the place up to the margin.
    if (!question.isMine() || question.unread() == 0 || question.status() == "resolved")
        return right + 2;
    const int side = badgeSide();
    const int x = int(right - side);
    const int y = (m_height - side) / 2;
    fillRound(x, y, side, side, 1.3 * badgeLetter(), unreadColour);
    const auto mark = add({.text = "!", .size = badgeLetter(), .colour = AppTheme::WHITE, .bold = true});
    mark->setPosition(int(x + (side - mark->width()) / 2), int(y + (side - mark->height()) / 2));
    return x - margin();
}

double ListQuestionRenderer::addReward(const QuestionVO& question, double right)
{
    const bool tips = question.hasTips();
    // Nothing to show gives the full width, so in drawQuestion the time alone limits the words.
    if (!tips && !question.newbie())
        return m_width;
    // Tips come before being new, and read like "+5 EUR". Only they get a touchable area.
    const QString text = tips ? '+' + Convert::numberText(question.tipsAmount()) + ' ' + question.tipsCurrency()
                              : QStringLiteral("NEW!");
    const auto reward = add({.text = text, .colour = rewardColour});
    reward->setPosition(int(right - reward->width()), int((m_height - reward->height()) / 2));
    if (tips)
        m_zones.push_back({.type = HitZoneType::TIPS,
            .x = int(reward->x()),
            .y = int(reward->y()),
            .width = int(reward->width()),
            .height = int(reward->height())});
    return reward->x();
}

// Put there by hand: askew, and each time at another place. But a question keeps its own.
void ListQuestionRenderer::addPaidStamp(QuestionVO& question)
{
    const auto random = [] { return QRandomGenerator::global()->generateDouble(); };
    const bool isNew = !question.paidStampSettings;
    if (isNew)
        question.paidStampSettings
            = {.height = double(int((m_height - Config::DOUBLE_MARGIN()) * 0.8)), .rotation = random() * 90 - 45};
    // A reference, because the place found below has to be stored in the question for the next
    // drawing.
    QuestionVO::PaidStamp& place = *question.paidStampSettings;
    const auto stamp = make<Picture>(renderPaidStamp(place.height, m_width), true);
    stamp->setRotation(place.rotation);
    stamp->setAlpha(0.2);
    m_row->addChild(stamp);
    if (isNew) {
        // Measured after the turn, as the turned box is larger and needn't begin at the stamp's
        // own origin; that is why box.x() and box.y() are subtracted.
        const QRectF box = stamp->measure();
        place.x = int(textX() - box.x() + random() * std::max(0.0, m_width - textX() - box.width() - margin()));
        // Askew it may be higher than the row: then the middle of it is seen.
        const double room = m_height - box.height();
        // In a row of 170 a box of 120 leaves 50, and the stamp begins somewhere in them. A box of
        // 190 leaves -20, and half of it cuts 10 off above and below.
        place.y = int(room * (room > 0 ? random() : 0.5) - box.y());
    }
    stamp->setPosition(place.x, place.y);
}
