/*
 * Lays out one setting as a label, an info icon and an outlined box with the current value. The
 * method of the system message picks an entry of a table, whose functions read label and value at
 * every layout. The neighbours in the list decide whether the row joins them: joined sides lose
 * their rounded corners, and a row below another setting also loses its top margin and gap. Taps
 * go first to the icon and then to the whole row.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererAdditionalQuestionsSettings.h"

#include "Config.h"
#include "gui/list/List.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr Rgb ground = 0xFFF000;
constexpr Rgb textColour = 0x0051CA;
constexpr Rgb planeOutline = 0xF2E407;
constexpr double textSize = 0.25; // fingers
constexpr int planeInset = 10;

int margin() { return int(std::ceil(0.2 * Config::FINGER_SIZE())); }

QString promisedTips()
{
    // NaN stands for the absence of an amount, so a ready text takes the place of number and
    // currency.
    const double amount = QuestionsManager::getTipsAmount();
    return std::isnan(amount) ? Lang::extraTipsBody.text()
                              : Convert::numberText(amount) + ' ' + QuestionsManager::getTipsCurrency();
}

QString secretMode() { return QuestionsManager::getQuestionSecretMode() ? Lang::textOn : Lang::textOff; }
// The table holds pointers to functions, so these wrap the texts: they are read at each layout and
// not once when the table is initialised.
QString questionType() { return Lang::questionType; }
QString extraTips() { return Lang::extraTipsTitle; }
QString secretTitle() { return Lang::secretTitle; }

// One entry for each method that can be shown; a new setting needs its method, the two functions
// and the zone type of its icon.
struct QuestionSetting {
    const char* method;
    QString (*label)();
    QString (*value)();
    const char* infoZone;
};

const QuestionSetting settings[] {
    {ChatSystemMsgVO::METHOD_LOCAL_TYPE, &questionType, &QuestionsManager::getQuestionTypeLabel,
        HitZoneType::TYPE_INFO},
    {ChatSystemMsgVO::METHOD_LOCAL_EXTRA_TIPS, &extraTips, &promisedTips, HitZoneType::TIPS_INFO},
    {ChatSystemMsgVO::METHOD_LOCAL_SECRET, &secretTitle, &secretMode, HitZoneType::SECRET_INFO},
    {ChatSystemMsgVO::METHOD_LOCAL_LANGUAGES, &QuestionsManager::getQuestionLanguagesString,
        &QuestionsManager::getQuestionLanguagesString, HitZoneType::LANGS_INFO},
};

// Looks at the row `offset` places away, -1 for the one above and 1 for the one below. Without an
// item, a list, a neighbour or a chat message in it the answer is false, and the row ends its
// block on that side.
bool isSettingRow(const ListItem* item, int offset)
{
    const auto list = item ? item->list() : nullptr;
    const auto other = list ? list->getItemByNum(item->num() + offset) : nullptr;
    const auto message = other ? other->dataAs<ChatMessageVO>() : nullptr;
    return message && messageTypeOf(*message) == MessageType::ExtraRewards;
}
}

QSize ChatMessageRendererAdditionalQuestionsSettings::layOut(const Message& message, int maxWidth, ListItem* item)
{
    setBubbleColour(ground);
    const QString method = message->systemMessageVO() ? message->systemMessageVO()->method() : QString();
    const auto setting = std::find_if(std::begin(settings), std::end(settings),
        [&](const QuestionSetting& one) { return method == QLatin1String(one.method); });
    // A method that is not in the table, or a message without a payload, draws nothing.
    if (setting == std::end(settings))
        return {};
    const bool joinsAbove = isSettingRow(item, -1);
    const bool joinsBelow = isSettingRow(item, 1);
    const int icon = Config::fingers(0.35);
    const int width = maxWidth - 2 * margin();
    // The icon ends at the right margin: with a width of 400, margins of 20 and an icon of 35 it
    // starts at 20 + 360 - 35 = 345. A joined row starts at 0, because the row above has already
    // left a margin under its value.
    const QPoint iconPlace(margin() + width - icon, joinsAbove ? 0 : margin());

    // Label and hint wrap before they reach the icon, while the value below it may take the whole
    // width.
    const int besideIcon = iconPlace.x() - margin() - int(Config::MARGIN());
    int y = iconPlace.y();
    y += addLine({.text = setting->label() + ':', .size = textSize, .colour = textColour, .wrapWidth = besideIcon},
        QPointF(margin(), y));
    addIcon({IconId::SWFQuestionIconBlue, icon}, iconPlace);
    if (method == QLatin1String(ChatSystemMsgVO::METHOD_LOCAL_TYPE)) {
        // The field is made empty and filled afterwards, because a Line carries plain text and
        // this one is HTML. It is therefore added and measured by hand instead of through
        // addLine().
        const auto hint = makeLine({.size = 0.2, .colour = textColour, .wrapWidth = besideIcon});
        hint->setHtml(Lang::textAdditionalTypeInfoDesc);
        add(hint, QPointF(margin(), y));
        y += int(std::ceil(hint->height()));
    }

    y += Config::MARGIN();
    y += addValue(setting->value(), width, y) + margin();

    if (paints())
        drawBubble(maxWidth, y, {.top = !joinsAbove, .bottom = !joinsBelow});
    // The icon's zone must come before that of the row, which covers it and would otherwise take
    // its taps.
    addZone(zone(setting->infoZone, QRectF(iconPlace, QSizeF(icon, icon))));
    addZone(zone(HitZoneType::BALLOON, QRectF(0, 0, maxWidth, y)));
    return {maxWidth, y};
}

int ChatMessageRendererAdditionalQuestionsSettings::addValue(const QString& value, int width, int y)
{
    const int inset = Config::fingers(0.1);
    // An empty value would leave a blank box, so an invitation to change it stands there.
    const auto text = makeLine({.text = value.isEmpty() ? Lang::pressToChange.text() : value,
        .size = textSize,
        .colour = textColour,
        .wrapWidth = width - 2 * inset});
    TextFormat italic = text->format();
    italic.italic = true;
    text->setFormat(italic);
    const int height = int(std::ceil(text->height())) + 2 * planeInset;
    // The corner of a Box is the whole ellipse, so the radius is doubled to match the roundness of
    // the bubble.
    addBox({.place = QRectF(margin(), y, width, height), .corner = 2.0 * textBoxRadius(), .outline = planeOutline});
    add(text, QPointF(margin() + inset, y + planeInset));
    return height;
}

// The icon lies on the panel and above whatever the row has there.
void ChatMessageRendererAdditionalQuestionsSettings::updateHitzones(std::vector<HitZoneData>& zones) const
{
    std::vector<HitZoneData> own;
    // The card appends to the vector it is given. Collecting in a vector of its own and inserting
    // that in front keeps the order of icon and row, and puts both before the zones already there.
    ChatMessageRendererCard::updateHitzones(own);
    zones.insert(zones.begin(), own.begin(), own.end());
}

int ChatMessageRendererAdditionalQuestionsSettings::getSmallGap(const ListItem* item) const
{
    // No gap above the first row or between joined settings, where it would show as a slit in the
    // block.
    const bool isFirst = !item || item->num() == 0;
    return isFirst || isSettingRow(item, -1) ? 0 : ChatMessageRendererCard::getSmallGap(item);
}
