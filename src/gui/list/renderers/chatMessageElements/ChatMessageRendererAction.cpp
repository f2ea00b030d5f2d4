/*
 * Lays out a row with an optional icon, an underlined text and, below them, what is promised for
 * the tap. The action of the message supplies the icon and the text; promiseOf() gathers the
 * promise from its additional data and from the question of the current chat. The same function
 * runs for measuring and for painting: the card drops the parts while measuring, so the size comes
 * out alike in both passes. The bubble is drawn last, once the box is known.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererAction.h"

#include "Config.h"
#include "data/Entry.h"
#include "data/Value.h"
#include "data/screenAction/IScreenAction.h"
#include "data/screenAction/customActions/CallGetEuroAction.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/TextField.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
constexpr Rgb ground = 0xFFF000;
constexpr Rgb linkColour = 0x0051CA;
constexpr Rgb promiseColour = 0x82088A;
constexpr double textSize = 0.25; // fingers

int margin() { return int(std::ceil(0.2 * Config::FINGER_SIZE())); }

// Three statuses count as over. Whatever else the status holds gives the text with the number of
// answers so far and the most allowed.
QString stateOf(const QuestionVO& question)
{
    for (const char* over : {"resolved", "removed", "archived"})
        if (question.status() == QLatin1String(over))
            return Lang::textClosed.text().toUpper();
    return LangManager::replace(Lang::regExtValue, Lang::answeringText,
        {QString::number(question.answersCount()), QString::number(question.answersMaxCount())})
        .toUpper();
}

// What the asker promises, and how far the question is.
QString promiseOf(const IScreenAction& action)
{
    QStringList lines;
    // The cast gives null for absent data as well as for data of another type, and then the line
    // of tips is left out.
    if (const auto tips = std::dynamic_pointer_cast<Entry>(action.getAdditionalData()))
        lines += tips->title + ' ' + tips->value;
    if (dynamic_cast<const CallGetEuroAction*>(&action)) {
        const auto chat = ChatManager::getCurrentChat();
        if (const auto question = chat ? chat->getQuestion() : nullptr)
            lines += stateOf(*question);
    }
    // With no lines this is an empty string, which layOut() takes as no promise.
    return lines.join('\n');
}
}

QSize ChatMessageRendererAction::layOut(const Message& message, int maxWidth, ListItem*)
{
    setBubbleColour(ground);
    const auto& action = message->action;
    if (!action)
        return {};
    // A side of 0 stands for no icon, whether the action gives no id or IconId::None; the gap
    // beside the icon then goes too.
    const int icon = action->getIconClass().value_or(IconId::None) == IconId::None ? 0 : Config::FINGER_SIZE_DOT_35();
    const int x = margin() + (icon ? icon + margin() : 0);
    const int room = maxWidth - x - margin();
    const auto text = makeLine(
        {.text = TextValue::of(action->getData()), .size = textSize, .colour = linkColour, .wrapWidth = room});
    TextFormat format = text->format();
    format.underline = true;
    text->setFormat(format);

    const int textHeight = int(std::ceil(text->height()));
    // The taller of the two sets the height, and the text is centred in it: a text of 30 beside an
    // icon of 50 moves down by 10.
    const int height = std::max(textHeight, icon);
    if (icon)
        addIcon({*action->getIconClass(), icon, linkColour}, QPointF(margin(), margin()));
    add(text, QPointF(x, margin() + (height - textHeight) / 2));
    QSize box(x + int(std::ceil(text->textWidth())) + 5 + margin(), height + 2 * margin());

    if (const QString promise = promiseOf(*action); !promise.isEmpty()) {
        const auto lines
            = makeLine({.text = promise, .size = 0.75 * textSize, .colour = promiseColour, .wrapWidth = room});
        TextFormat bold = lines->format();
        bold.bold = true;
        lines->setFormat(bold);
        // The box already ends with a margin, so the promise starts right at its lower edge and
        // adds just one margin below itself.
        add(lines, QPointF(x, box.height()));
        box = {maxWidth, box.height() + int(std::ceil(lines->height())) + margin()};
    }
    // The bubble does not pass through add(), so the painting pass has to be checked here.
    if (paints())
        drawBubble(box.width(), box.height());
    return box;
}
