// The payments' rows: what measuring 1,000 operations costs beside laying out their texts once, and a scrolled frame of
// them, of 100 card faces and of the gauges of the account's limits beside copies of the screen's pixels, and the 50th
// page of the history beside the second.

#include "BenchPhone.h"
#include "Config.h"
#include "Measure.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayHistory.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "screens/payments/settings/ItemVerificationLimit.h"
#include "sys/payments/vo/PayRecord.h"

#include <QImage>
#include <QJsonArray>

#include <cstring>

namespace {
constexpr int operations = 1000;
constexpr int cards = 100;
constexpr int runs = 21;
constexpr int frames = 101;
constexpr int step = 37; // pixels a frame
constexpr double mostLayouts = 2;
constexpr double mostCopies = 4;
constexpr double mostGaugeCopies = 3;
constexpr int pageSize = 10;
constexpr int lastPage = 50;
constexpr double mostPages = 3;

std::shared_ptr<PayRecord> operation(int i)
{
    return make<PayRecord>(QJsonObject {{"TYPE", "INCOMING TRANSFER"}, {"STATUS", "COMPLETED"},
        {"AMOUNT", QString::number(i) + ".50"}, {"CURRENCY", "EUR"}, {"CREATED_TS", 1767200000 + i * 3600},
        {"DESCRIPTION", "Payment number " + QString::number(i) + " for the flat, the car and the garden"}});
}

std::shared_ptr<PayRecord> card(int i)
{
    return make<PayRecord>(QJsonObject {{"masked", "529900******" + QString::number(1000 + i)},
        {"programme", i % 2 ? "virtual" : "plastic"}, {"status_name", "Active"}, {"valid", "12/28"},
        {"available", "80.00"}, {"currency", "EUR"}});
}

void layOut(const QString& text, double size, double width = 0)
{
    const auto field = make<TextField>();
    field->setFormat({.font = Config::defaultFontName, .size = size * Config::FINGER_SIZE()});
    field->setAutoSize(AutoSize::Left);
    if (width > 0) {
        field->setMultiline(true);
        field->setWordWrap(true);
        field->setWidth(width);
    }
    field->setText(text);
    if (field->height() < 1)
        std::abort();
}

void layOutTextsOf(const PayRecord& operation, double width)
{
    const QString amount = operation.text("AMOUNT");
    layOut(amount.section('.', 0, 0), 0.4);
    layOut(amount.right(3), 0.28);
    layOut(operation.text("CURRENCY"), 0.28);
    layOut(PayRow::createDateString(operation.number("CREATED_TS")), 0.2);
    layOut("Incoming Transfer", 0.28);
    layOut(operation.text("DESCRIPTION"), 0.23, width / 2);
}

// The page comes with all before it, whose rows were measured.
double pageTime(List& list, Stage& stage, const PayRecords& history, int page)
{
    std::vector<double> times;
    for (int run = 0; run < runs; ++run) {
        const auto upTo = [&](int pages) { return PayRecords(history.begin(), history.begin() + pages * pageSize); };
        list.clear();
        list.setData(upTo(page - 1), rendererOf<ListPayHistory>);
        stage.tick();
        times.push_back(milliseconds([&] {
            list.updateData(upTo(page), rendererOf<ListPayHistory>);
            stage.tick();
        }));
    }
    return middle(times);
}

double gaugesTime(Stage& stage, int width)
{
    const auto strip = make<Sprite>();
    stage.addChild(strip);
    for (int i = 0; i < 6; ++i) {
        const auto gauge = make<ItemVerificationLimit>(
            ItemAccountLimit(QJsonArray {AccountLimit::OUTGOING_LIMIT_AMOUNT_1M, 150 * i, 1000, "EUR"}));
        gauge->draw(width);
        gauge->setX(i * 2 * ItemVerificationLimit::centreX(width));
        strip->addChild(gauge);
    }
    const double time = middleMilliseconds(frames, [&](int frame) {
        strip->setX(-frame * step);
        stage.tick();
    });
    strip->removeFromParent();
    return time;
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const auto& stage = phone.stage;
    const auto list = make<List>("Bench");
    list->setBackground(true);
    list->setMask();
    list->setWidthAndHeight(BenchPhone::size.width(), BenchPhone::size.height());
    stage->addChild(list->view());

    PayRecords history;
    for (int i = 0; i < operations; ++i)
        history.push_back(operation(i));
    const double once = middleMilliseconds(runs, [&](int) {
        for (const auto& record : history)
            layOutTextsOf(*record, BenchPhone::size.width());
    });
    const double showing = middleMilliseconds(runs, [&](int) {
        list->clear();
        list->setData(history, rendererOf<ListPayHistory>);
    });
    bool good = check("showing the history", showing / once, mostLayouts, "layouts");

    const QImage image = stage->image();
    std::vector<uchar> target(std::size_t(image.sizeInBytes()));
    const double copy
        = middleMilliseconds(frames, [&](int) { std::memcpy(target.data(), image.constBits(), target.size()); });
    const auto scrolling = [&] {
        return middleMilliseconds(frames, [&](int frame) {
            list->setBoxY(-frame * step);
            stage->tick();
        });
    };
    good &= check("a scrolled frame of the history", scrolling() / copy, mostCopies, "copies");

    PayRecords faces;
    for (int i = 0; i < cards; ++i)
        faces.push_back(card(i));
    list->setData(faces, rendererOf<ListPayCardAdvanced>);
    good &= check("a scrolled frame of cards", scrolling() / copy, mostCopies, "copies");
    list->clear();
    good &= check("the 50th page of the history",
        pageTime(*list, *stage, history, lastPage) / pageTime(*list, *stage, history, 2), mostPages, "second pages");
    list->clear();
    good &= check("a frame of the sliding limits", gaugesTime(*stage, BenchPhone::size.width()) / copy, mostGaugeCopies,
        "copies");
    list->dispose();
    return good ? 0 : 1;
}
