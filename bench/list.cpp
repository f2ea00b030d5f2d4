// 10,000 rows of equal height: how long until they are shown, what a scrolled frame costs beside copies of the
// screen's pixels, and what a row out of sight holds. The same scrolling for a panel of 200 rows.

#include "BenchPhone.h"
#include "Config.h"
#include "data/Value.h"
#include "gui/components/ScrollPanel.h"
#include "gui/list/renderers/ListPayCurrency.h"

namespace {
constexpr int rows = 10000;
constexpr int fewRows = 1000;
constexpr int panelRows = 200;
constexpr int runs = 101;
// Two frames at 60 a second, about 33.3 ms.
constexpr double mostMilliseconds = 2 * 1000 / 60.0;
constexpr double mostCopies = 4;
constexpr double mostBytes = 300;

// Global because the list gets only the renderer's type, through `rendererOf`, and no object that
// could be asked.
int drawings = 0;

class CountedRow : public ListPayCurrency {
public:
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight) override
    {
        // Counts requests for a view, so a row that comes on show twice counts twice if it is
        // drawn anew.
        ++drawings;
        return ListPayCurrency::getView(item, height, width, highlight);
    }
};

// All memory in use once every row has been on show.
double heldWith(List& list, Stage& stage, const List::Rows& records)
{
    list.setData(records, rendererOf<CountedRow>);
    // Steps of half the list's height overlap, so each row comes into sight on the way down. The
    // box moves up, hence the negative values.
    for (int y = 0; y < list.innerHeight(); y += list.height() / 2)
        list.setBoxY(-y);
    // Back at the top, both calls of this function end with the same rows on show, so these cancel
    // out in the difference.
    list.setBoxY(0);
    stage.tick();
    return heldBytes();
}

bool measureList(const BenchPhone& phone)
{
    List::Rows records;
    for (int i = 0; i < rows; ++i)
        records.push_back(make<TextValue>("Row number " + QString::number(i)));
    const auto list = phone.makeList();
    // The time includes the first frame, since the rows are seen only after the tick.
    const double showing = middleMilliseconds(runs, [&](int) {
        list->setData(records, rendererOf<CountedRow>);
        phone.stage->tick();
    });
    bool isGood = check("showing the rows", showing, mostMilliseconds, "ms");

    const double copying = phone.copying();
    // Showing the rows above has already raised the counter, so it starts again here.
    drawings = 0;
    const double scrolling = phone.moving([&](int pixels) { list->setBoxY(-pixels); });
    isGood &= check("a scrolled frame", scrolling / copying, mostCopies, "copies");
    // 101 frames of 37 pixels cover 3,737 pixels. With rows of 100 pixels that would be 37 new
    // rows, plus one for the row cut by the edge.
    const int newRows = BenchPhone::frames * BenchPhone::step / Config::FINGER_SIZE() + 1;
    isGood &= check("rows drawn", drawings, newRows, "rows");

    // The rows on show hold the same in both.
    const double held = heldWith(*list, *phone.stage, records)
        - heldWith(*list, *phone.stage, {records.begin(), records.begin() + fewRows});
    list->dispose();
    // The difference belongs to 9,000 additional rows: 2,700,000 bytes would be exactly 300 for
    // each. The records themselves exist during both measurements and do not count.
    return check("a row out of sight", held / (rows - fewRows), mostBytes, "bytes") && isGood;
}

bool measurePanel(const BenchPhone& phone)
{
    const auto panel = make<ScrollPanel>();
    panel->setWidthAndHeight(BenchPhone::size.width(), BenchPhone::size.height());
    for (int i = 0; i < panelRows; ++i) {
        const auto label = make<TextField>();
        label->setAutoSize(AutoSize::Left);
        label->setFormat({.size = 0.3 * Config::FINGER_SIZE()});
        label->setText("Control number " + QString::number(i));
        // The labels are one finger size apart, and all 200 are in the panel from the start.
        label->setY(i * Config::FINGER_SIZE());
        panel->addObject(label);
    }
    phone.stage->addChild(panel->view());
    phone.stage->tick();
    // The panel takes a positive position where the list takes a negative offset.
    const double scrolling = phone.moving([&](int pixels) { panel->scrollToPosition(pixels); });
    return check("a scrolled frame of the panel", scrolling / phone.copying(), mostCopies, "copies");
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const bool isGood = measureList(phone);
    return measurePanel(phone) && isGood ? 0 : 1;
}
