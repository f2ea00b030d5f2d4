/*
 * Shows one operation as a list of rows, where the kind of the item decides what a row holds.
 * layOut puts in the texts and gives the row's height, 0 for a kind it doesn't know; paint adds
 * the button, the lines and what a movement still needs. Labelled values go from layOut through
 * layOutPairs to addPair, which sets each value below its key. Whether a message has smiles is
 * remembered in the item, so a later layout can skip the search.
 */
#include "gui/list/renderers/ListPayTransactionDetail.h"

#include "gui/button/renderMainButton.h"
#include "gui/list/ListItem.h"
#include "gui/megaText/MegaText.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/payments/vo/PayRecord.h"
#include "type/TransferType.h"
#include "utils/Convert.h"

#include <QJsonArray>

namespace {
constexpr Rgb valueColour = MainColors::DARK_BLUE;
constexpr double keySize = 0.25;

bool isButton(const PayRecord& record) { return Convert::truthy(record.value("isLast")); }

QString buttonText(const PayRecord& record)
{
    // A code comes before the type: a transfer that has one asks for it, even when btnType would
    // offer to send the money back.
    if (Convert::truthy(record.value("code")))
        return Lang::enterSecurityCode;
    return record.text("btnType") == "Incoming Transfer" ? Lang::sendBack : Lang::TEXT_REPEAT;
}

// A message with the app's own smiles between its words, and its height; null for one without.
std::pair<std::shared_ptr<MegaText>, int> smilingText(ListItem& item, const QString& message, int width)
{
    struct SmileSearch {
        int wasSmile = 0;
    };
    // 0 until the message has been searched, then 1 for no smiles or 2 for some. It lives in the
    // item because the row is laid out again; at 1 the costly text isn't made and the caller falls
    // back to a plain one.
    int& wasSmile = item.getCustomData<SmileSearch>().wasSmile;
    if (wasSmile == 1)
        return {};
    const auto text = make<MegaText>();
    const int height = text->setText({
        .width = width,
        .text = message,
        .color = valueColour,
        .size = Config::fingers(keySize),
        .smileColor = PayRow::GROUND,
        .wasSmile = wasSmile,
    });
    wasSmile = text->getWasSmile() ? 2 : 1;
    return {text->getWasSmile() ? text : nullptr, height};
}
}

int ListPayTransactionDetail::layOut(ListItem& item)
{
    const auto record = item.dataAs<PayRecord>();
    const QString kind = kindOf(item);
    if (kind == "title") {
        const int rowHeight = Config::fingers(0.8);
        const auto title = addText(
            {.text = record->text("data"), .x = double(inset()), .size = keySize, .colour = AppTheme::GREY_MEDIUM});
        centre(*title, rowHeight / 2.0);
        return rowHeight;
    }
    if (kind == "transaction") {
        Movement movement = movementOf(*record, AppTheme::RED_DARK);
        movement.label = TransferType::getTextByType(movement.type);
        return layOutMovement(movement);
    }
    if (kind != "description")
        return 0;
    // The button row carries no pairs, so it only keeps room here; paint makes the button from the
    // same isButton test.
    return isButton(*record) ? inset() + Config::FINGER_SIZE() : layOutPairs(item);
}

int ListPayTransactionDetail::layOutPairs(ListItem& item)
{
    const QJsonArray pairs = item.dataAs<PayRecord>()->value("data").toArray();
    // One pair gets the whole width between the insets, otherwise two columns share it with an
    // inset between them. With a width of 320 and an inset of 20, one pair has 280, and two have
    // 130 each, at 20 and 170.
    const int room = pairs.size() == 1 ? width() - 2 * inset() : (width() - 3 * inset()) / 2;
    double rowHeight = 0;
    double x = inset();
    for (const QJsonValue& pair : pairs) {
        // The higher column decides the height of the row.
        rowHeight = std::max(rowHeight, addPair(item, pair, x, room));
        x += room + inset();
    }
    return int(std::ceil(rowHeight)) + inset() / 2;
}

double ListPayTransactionDetail::addPair(ListItem& item, const QJsonValue& pair, double x, int room)
{
    const QString key = Convert::toText(pair["key"]);
    const QString value = Convert::toText(pair["description"]);
    const auto above = addText({
        .text = key.isEmpty() ? QStringLiteral("Empty") : key,
        .x = x,
        .room = double(room),
        .size = keySize,
        .colour = AppTheme::GREY_MEDIUM,
    });
    const double top = above->textHeight();
    // Only the value under the message label may hold smiles. Without them text is null and the
    // value is drawn below like the others.
    if (key == Lang::textMessage + ":")
        if (const auto [text, height] = smilingText(item, value, room); text) {
            text->setPosition(x, top);
            text->render();
            add(text);
            return top + height;
        }
    const auto below = addText({
        .text = value.isEmpty() ? QStringLiteral("N/A") : value,
        .x = x,
        .y = top,
        .room = double(room),
        .colour = valueColour,
    });
    return bottom(*below);
}

void ListPayTransactionDetail::paint(const ListItem& item)
{
    const auto record = item.dataAs<PayRecord>();
    if (kindOf(item) == "transaction") {
        paintMovement(record->text("TYPE"));
        addBottomLine();
    } else if (kindOf(item) == "description" && isButton(*record)) {
        const auto button = make<Picture>(renderMainButton(buttonText(*record), width() - 2 * Config::DOUBLE_MARGIN()));
        button->setX(Config::DOUBLE_MARGIN());
        add(button);
        addSeparator();
    }
}
