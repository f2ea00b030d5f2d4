// The payments' rows: what measuring 1,000 operations costs beside laying out their texts once, and a scrolled frame of
// them, of 100 card faces and of the gauges of the account's limits beside copies of the screen's pixels, and the 50th
// page of the history beside the second.

#include "BenchPhone.h"
#include "Config.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayHistory.h"
#include "platform/TextField.h"
#include "screens/payments/settings/ItemVerificationLimit.h"
#include "sys/payments/vo/PayRecord.h"

#include <QJsonArray>

namespace {
constexpr int operations = 1000;
constexpr int cards = 100;
constexpr int runs = 21;
constexpr double mostLayouts = 2;
constexpr double mostCopies = 4;
constexpr double mostGaugeCopies = 3;
constexpr int pageSize = 10;
constexpr int lastPage = 50;
constexpr double mostPages = 3;

std::shared_ptr<PayRecord> operation(int i)
{
    // Amounts, times and descriptions differ from row to row, the times by an hour, so no layout
    // can serve for two rows.
    return make<PayRecord>(QJsonObject {{"TYPE", "INCOMING TRANSFER"}, {"STATUS", "COMPLETED"},
        {"AMOUNT", QString::number(i) + ".50"}, {"CURRENCY", "EUR"}, {"CREATED_TS", 1767200000 + i * 3600},
        {"DESCRIPTION", "Payment number " + QString::number(i) + " for the flat, the car and the garden"}});
}

std::shared_ptr<PayRecord> card(int i)
{
    // 1000 + i keeps the end of the number at four digits. Plastic and virtual cards take turns.
    return make<PayRecord>(QJsonObject {{"masked", "529900******" + QString::number(1000 + i)},
        {"programme", i % 2 ? "virtual" : "plastic"}, {"status_name", "Active"}, {"valid", "12/28"},
        {"available", "80.00"}, {"currency", "EUR"}});
}

void layOut(const QString& text, double size, double width = 0)
{
    const auto field = make<TextField>();
    field->setFormat({.font = Config::defaultFontName, .size = size * Config::FINGER_SIZE()});
    field->setAutoSize(AutoSize::Left);
    // Without a width the text stays on one line and the field fits itself to it; with a width it
    // wraps.
    if (width > 0) {
        field->setMultiline(true);
        field->setWordWrap(true);
        field->setWidth(width);
    }
    field->setText(text);
    // Asking for the height makes use of the layout, so it cannot be left undone. A field without
    // height would make the base meaningless and ends the program.
    if (field->height() < 1)
        std::abort();
}

void layOutTextsOf(const PayRecord& operation, double width)
{
    const QString amount = operation.text("AMOUNT");
    // "12.50" is set as two texts: "12" in the large size and ".50", its last three characters, in
    // the small one.
    layOut(amount.section('.', 0, 0), 0.4);
    layOut(amount.right(3), 0.28);
    layOut(operation.text("CURRENCY"), 0.28);
    layOut(PayRow::createDateString(operation.number("CREATED_TS")), 0.2);
    layOut("Incoming Transfer", 0.28);
    // The description is the only text that wraps, in half the width: 540 of 1,080 pixels.
    layOut(operation.text("DESCRIPTION"), 0.23, width / 2);
}

// The page comes with all before it, whose rows were measured.
double pageTime(List& list, Stage& stage, const PayRecords& history, int page)
{
    std::vector<double> times;
    for (int run = 0; run < runs; ++run) {
        // Page 2 goes from 10 rows to 20, page 50 from 490 to 500: ten new rows either way. The
        // history must hold at least `page` times 10 records.
        const auto upTo = [&](int pages) { return PayRecords(history.begin(), history.begin() + pages * pageSize); };
        // Emptied in each run, so that the rows of the new page are not left over from the run
        // before.
        list.clear();
        list.setData(upTo(page - 1), rendererOf<ListPayHistory>);
        stage.tick();
        // Only the update and its frame are timed; the setting of the earlier pages above is not.
        times.push_back(workTime([&] {
            list.updateData(upTo(page), rendererOf<ListPayHistory>);
            stage.tick();
        }));
    }
    return middle(times);
}

double slidingGauges(const BenchPhone& phone)
{
    const int width = BenchPhone::size.width();
    const auto strip = make<Sprite>();
    phone.stage->addChild(strip);
    for (int i = 0; i < 6; ++i) {
        // The used amounts go from 0 to 750 of 1,000 in steps of 150, so each gauge is filled
        // differently.
        const auto gauge = make<ItemVerificationLimit>(
            ItemAccountLimit(QJsonArray {AccountLimit::OUTGOING_LIMIT_AMOUNT_1M, 150 * i, 1000, "EUR"}));
        gauge->draw(width, BenchPhone::size.height());
        // Neighbours are twice `centreX` apart, which leaves as much room on either side of a
        // gauge's centre.
        gauge->setX(i * 2 * ItemVerificationLimit::centreX(width));
        strip->addChild(gauge);
    }
    const double time = phone.moving([&](int pixels) { strip->setX(-pixels); });
    // Taken off the stage, so that later frames do not draw the gauges.
    strip->removeFromParent();
    return time;
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const auto list = phone.makeList();
    PayRecords history;
    for (int i = 0; i < operations; ++i)
        history.push_back(operation(i));
    // The base sets the six texts of each of the 1,000 operations once, without a list or any
    // drawing.
    const double once = middleMilliseconds(runs, [&](int) {
        for (const auto& record : history)
            layOutTextsOf(*record, BenchPhone::size.width());
    });
    const double showing = middleMilliseconds(runs, [&](int) {
        // Without clearing, rows measured in an earlier run could be used again. No tick follows,
        // so this is the cost of measuring, not of drawing.
        list->clear();
        list->setData(history, rendererOf<ListPayHistory>);
    });
    bool isGood = check("showing the history", showing / once, mostLayouts, "layouts");

    const double copying = phone.copying();
    // Used for the history and for the cards, which both scroll from the top by the same 37 pixels
    // a frame.
    const auto scroll = [&](int pixels) { list->setBoxY(-pixels); };
    isGood &= check("a scrolled frame of the history", phone.moving(scroll) / copying, mostCopies, "copies");

    PayRecords faces;
    for (int i = 0; i < cards; ++i)
        faces.push_back(card(i));
    list->setData(faces, rendererOf<ListPayCardAdvanced>);
    isGood &= check("a scrolled frame of cards", phone.moving(scroll) / copying, mostCopies, "copies");
    list->clear();
    // Near 1 if a page costs the same however many come before it; near 25 if the cost grew with
    // all rows, 500 against 20.
    isGood &= check("the 50th page of the history",
        pageTime(*list, *phone.stage, history, lastPage) / pageTime(*list, *phone.stage, history, 2), mostPages,
        "second pages");
    // The list is still on the stage under the gauges, so its rows have to go before their frames
    // are timed.
    list->clear();
    isGood &= check("a frame of the sliding limits", slidingGauges(phone) / copying, mostGaugeCopies, "copies");
    list->dispose();
    return isGood ? 0 : 1;
}
