// 10,000 rows of equal height: how long until they are shown, what a scrolled frame costs beside copies of the
// screen's pixels, and what a row out of sight holds. The same scrolling for a panel of 200 rows.

#include "gui/list/List.h"
#include "BenchPhone.h"
#include "Config.h"
#include "Measure.h"
#include "data/Value.h"
#include "gui/components/ScrollPanel.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "platform/Stage.h"

#include <QImage>

#include <malloc.h>

#include <algorithm>
#include <cstring>
#include <ctime>

namespace {
constexpr int rows = 10000;
constexpr int fewRows = 1000;
constexpr int panelRows = 200;
constexpr int frames = 101;
constexpr int step = 37; // pixels a frame
constexpr double mostMilliseconds = 2 * 1000 / 60.0;
constexpr double mostCopies = 4;
constexpr double mostBytes = 300;

int drawings = 0;

class CountedRow : public ListPayCurrency {
public:
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight) override
    {
        ++drawings;
        return ListPayCurrency::getView(item, height, width, highlight);
    }
};

double copyOf(const QImage& image)
{
    std::vector<uchar> target(std::size_t(image.sizeInBytes()));
    return middleMilliseconds(frames, [&](int) { std::memcpy(target.data(), image.constBits(), target.size()); });
}

// All memory in use once every row has been on show.
double heldWith(List& list, Stage& stage, const List::Rows& records)
{
    list.setData(records, rendererOf<CountedRow>);
    for (int y = 0; y < list.innerHeight(); y += list.height() / 2)
        list.setBoxY(-y);
    list.setBoxY(0);
    stage.tick();
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd);
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const auto& stage = phone.stage;

    List::Rows records;
    for (int i = 0; i < rows; ++i)
        records.push_back(make<TextValue>("Row number " + QString::number(i)));
    const auto list = make<List>("Bench");
    list->setBackground(true);
    list->setMask();
    list->setWidthAndHeight(BenchPhone::size.width(), BenchPhone::size.height());
    stage->addChild(list->view());

    const double showing = middleMilliseconds(frames, [&](int) {
        list->setData(records, rendererOf<CountedRow>);
        stage->tick();
    });
    bool good = check("showing the rows", showing, mostMilliseconds, "ms");

    const double copy = copyOf(stage->image());
    drawings = 0;
    const double scrolling = middleMilliseconds(frames, [&](int frame) {
        list->setBoxY(-frame * step);
        stage->tick();
    });
    good &= check("a scrolled frame", scrolling / copy, mostCopies, "copies");
    const int newRows = frames * step / Config::FINGER_SIZE() + 1;
    good &= check("rows drawn", drawings, newRows, "rows");

    // The rows on show hold the same in both.
    const double held
        = heldWith(*list, *stage, records) - heldWith(*list, *stage, {records.begin(), records.begin() + fewRows});
    good &= check("a row out of sight", held / (rows - fewRows), mostBytes, "bytes");
    list->dispose();

    const auto panel = make<ScrollPanel>();
    panel->setWidthAndHeight(BenchPhone::size.width(), BenchPhone::size.height());
    for (int i = 0; i < panelRows; ++i) {
        const auto label = make<TextField>();
        label->setAutoSize(AutoSize::Left);
        label->setFormat({.size = 0.3 * Config::FINGER_SIZE()});
        label->setText("Control number " + QString::number(i));
        label->setY(i * Config::FINGER_SIZE());
        panel->addObject(label);
    }
    stage->addChild(panel->view());
    stage->tick();
    const double panelScrolling = middleMilliseconds(frames, [&](int frame) {
        panel->scrollToPosition(frame * step);
        stage->tick();
    });
    good &= check("a scrolled frame of the panel", panelScrolling / copy, mostCopies, "copies");
    return good ? 0 : 1;
}
