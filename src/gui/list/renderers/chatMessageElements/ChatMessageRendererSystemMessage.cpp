/*
 * Builds a notice as a column: title, message, then rows of buttons, with one running height that
 * each part moves down. The dark panel behind them can be drawn only at the end, when that height
 * is known, and only in a painting pass. Buttons are gathered into a row until the next one does
 * not fit; then the row is centred, shown and emptied.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererSystemMessage.h"

#include "Config.h"
#include "data/ChatSystemMessageData.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "vo/ChatMessageVO.h"

namespace {
int margin() { return Config::fingers(0.3); }
int step() { return Config::fingers(0.2); }

// Refers to the button's data in the notice, so it may live only as long as the layout does. The
// number is the index in the notice's list and ends up in the name of the hit zone.
struct NoticeButton {
    std::shared_ptr<TextField> label;
    const ButtonActionData& data;
    int number;
    QSize size;
};

void place(std::vector<NoticeButton>& row, int width, int top, const auto& show)
{
    // Starting at minus one margin leaves as many gaps as there are buttons, less one. Buttons of
    // 100 and 60 with a margin of 20 make 180; in a width of 300 the row begins at 60 and ends at
    // 240.
    int rowWidth = -margin();
    for (const NoticeButton& button : row)
        rowWidth += button.size.width() + margin();
    int x = (width - rowWidth) / 2;
    for (const NoticeButton& button : row) {
        show(button, QPoint(x, top));
        x += button.size.width() + margin();
    }
    row.clear();
}
}

QSize ChatMessageRendererSystemMessage::layOut(const Message& message, int maxWidth, ListItem*)
{
    setBubbleColour(AppTheme::WHITE);
    const auto notice = message->systemMessage;
    if (!notice)
        return {};
    const int width = std::min(maxWidth, 6 * Config::FINGER_SIZE());
    int y = step();
    for (const auto& [text, size] : {std::pair {notice->title, 0.35}, {notice->message, 0.26}})
        if (!text.isEmpty())
            y += step()
                + addLine({.text = text, .size = size, .wrapWidth = width - 2 * margin(), .align = Align::Center},
                    QPointF(margin(), y));
    if (!notice->buttons.empty())
        y = layOutButtons(*notice, width, y);
    if (paints()) {
        const auto panel = make<Sprite>();
        panel->graphics().beginFill(AppTheme::GREY_DARK, notice->backAlpha);
        panel->graphics().drawRoundRect(0, 0, width, y, 0.2 * Config::FINGER_SIZE());
        panel->graphics().endFill();
        addBelow(panel);
    }
    return {width, y};
}

// In rows, each in the middle; what does not fit begins the next.
int ChatMessageRendererSystemMessage::layOutButtons(const ChatSystemMessageData& notice, int width, int top)
{
    const QSize inset(Config::fingers(0.4), Config::fingers(0.1));
    const auto show = [&](const NoticeButton& button, QPoint at) {
        addBox({.place = QRectF(at, button.size),
            .colour = button.data.backColor,
            .corner = 0.6 * Config::FINGER_SIZE(),
            .outline = button.data.outlineColor});
        add(button.label, at + QPoint(inset.width(), inset.height()));
        addZone(zone(QLatin1String(HitZoneType::SYSTEM_MESSAGE_INDEX_) + QString::number(button.number),
            QRectF(at, button.size)));
    };

    std::vector<NoticeButton> row;
    int rowWidth = 0;
    int rowHeight = 0;
    for (int i = 0; i < int(notice.buttons.size()); ++i) {
        const ButtonActionData& data = *notice.buttons[i];
        const auto label = makeLine({.text = data.text, .size = 0.3, .colour = data.textColor});
        const QSize size = QSize(int(std::ceil(label->width())), int(std::ceil(label->height()))) + 2 * inset;
        // A button that is too wide even alone still gets a row, since an empty row is not broken.
        // With a width of 400 and margins of 20 there is room for 360: after a row of 200, a
        // button of 150 needs 370 and begins the next.
        if (!row.empty() && rowWidth + size.width() + margin() > width - 2 * margin()) {
            place(row, width, top, show);
            top += rowHeight + step();
            rowWidth = 0;
        }
        // place has emptied the row after a break, so the first button of a new row adds no
        // margin.
        rowWidth += size.width() + (row.empty() ? 0 : margin());
        rowHeight = std::max(rowHeight, size.height());
        row.push_back({label, data, i, size});
    }
    // The last row is still waiting when the loop ends.
    place(row, width, top, show);
    return top + rowHeight + step();
}
