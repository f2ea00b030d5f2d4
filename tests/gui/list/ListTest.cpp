/*
 * Puts rows of 60 pixels into a view of 300 by 600, drives the list by data, touches and passing
 * time, and reads back offsets, drawn rows and signals. The renderer writes into each Row what it
 * saw while drawing, and Listener turns signals into words, so a test can ask these two instead of
 * the list. A test usually fills the list with show(), acts, lets time pass and then calls
 * taken(), which also clears the words for the next step. Without that wait a tap has not been
 * told yet.
 */
#include "gui/list/ExpandedList.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "platform/Pixels.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "platform/TextField.h"
#include "support/StageTest.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/PictureServer.h"
#include "vo/users/UserView.h"

namespace {
constexpr int width = 300;
constexpr int viewHeight = 600;
constexpr int rowHeight = 60;
constexpr int top = 50; // of the view
// In the row's own coordinates, to the right of both hit zones. The fade test reads the pixel at
// 220, 30, which is its middle.
constexpr QRect avatarZone(200, 10, 40, 40);

class Row : public UserView {
public:
    explicit Row(QString text)
        : text(std::move(text))
    {
    }
    QString avatarURL() const override { return url; }

    QString text;
    QString url {};
    int height = rowHeight;
    bool canBeDeleted = false;
    // Counts up over the life of the row, so a test compares sums: 10 rows drawn at first and 11
    // after a jump make 21.
    int drawings = 0;
    bool wasPressed = false;
    std::shared_ptr<ImageBitmapData> avatar {};
};

// Two zones that overlap between 20 and 40, and nothing from 60 on.
class RowRenderer : public IListRenderer {
public:
    // The width is ignored, so with this renderer a new width changes no height. FoldingRenderer
    // is there for that.
    int getHeight(ListItem& item, int) override { return item.dataAs<Row>()->height; }
    std::shared_ptr<Node> getView(ListItem& item, int, int, bool highlight) override
    {
        const auto row = item.dataAs<Row>();
        // Thrown before anything is counted or returned, so the list gets no view at all for this
        // row.
        if (row->text == "broken")
            throw std::runtime_error("no such row");
        ++row->drawings;
        row->wasPressed = highlight;
        // Null until the picture has come. The row keeps the pointer until it is drawn again, so
        // it can still be asked after it has left the view.
        row->avatar = item.getLoadedImage("avatarURL");
        // At x 10 there is one zone, at 30 both match and the first must win, at 50 the second is
        // left, and at 70 there is none.
        item.setHitZones(
            {{.type = "first", .width = 40, .height = 60}, {.type = "second", .x = 20, .width = 40, .height = 60}});
        item.setAnimatedZone("avatarURL", avatarZone);
        const auto view = make<Sprite>();
        const auto label = make<TextField>();
        label->setText(row->text);
        view->addChild(label);
        if (row->avatar) {
            // A plain rectangle stands for the picture. The alpha of one pixel inside it then
            // tells how far the fade has gone.
            view->graphics().beginFill(0x336699);
            view->graphics().drawRect(avatarZone.x(), avatarZone.y(), avatarZone.width(), avatarZone.height());
            view->graphics().endFill();
        }
        return view;
    }
    bool isTransparent() const override { return true; }
    std::vector<ContextAction> getContextActions(const Object& record) const override
    {
        if (dynamic_cast<const Row&>(record).canBeDeleted)
            return {{.type = "delete", .text = "Delete", .icon = IconId::DeleteIcon}};
        return {};
    }
};

// High when narrow, and costly to measure.
class FoldingRenderer : public RowRenderer {
public:
    // Static because the tests hand over the renderer's type alone and have no instance to ask.
    static inline int measured = 0;
    int getHeight(ListItem& item, int room) override
    {
        ++measured;
        // The height shrinks as the width grows: 60 at a width of 300, 30 at 600.
        return item.dataAs<Row>()->height * width / room;
    }
    std::optional<std::size_t> heightKey(const ListItem& item) const override
    {
        // Made from the text alone. A row that gets another height under the same text keeps its
        // key, so only a new text shows up as a change here.
        return std::hash<QString>()(item.dataAs<Row>()->text);
    }
};

class Listener : public Object {
public:
    void onTap(const std::shared_ptr<Object>& record, int index)
    {
        heard += "tap " + std::dynamic_pointer_cast<Row>(record)->text + " " + QString::number(index);
    }
    void onHold(const std::shared_ptr<Object>&, int index) { heard += "hold " + QString::number(index); }
    // Kept apart from the words, so that the comparisons of what was heard need not list every
    // step of a drag.
    void onMoving(double offset) { offsets.push_back(offset); }
    void onUp() { heard += "up"; }
    void onStopped(double offset) { heard += "stopped at " + QString::number(offset); }
    void onAsked() { heard += "more"; }

    QStringList heard {};
    std::vector<double> offsets {};
};
}

class ListTest : public StageTest {
protected:
    ListTest()
    {
        list->view()->setPosition(0, top);
        stage().addChild(list->view());
        list->setWidthAndHeight(width, viewHeight);
        list->setMask();
        // Holds and requests for more are not bound here. A long press counts differently once
        // somebody listens to holds, so the tests that need those signals add them.
        list->S_ITEM_TAP.add(bind<&Listener::onTap>(listener.get()));
        list->S_MOVING.add(bind<&Listener::onMoving>(listener.get()));
        list->S_STOPED.add(bind<&Listener::onStopped>(listener.get()));
        list->activate();
    }
    // The body runs before the members go, so the list is disposed of while the listener bound to
    // it still lives.
    ~ListTest() override { list->dispose(); }

    // Makes new Row objects on each call: their drawings start at zero, and to the list they are
    // other records even under the same text. The full stop keeps "row 1." from being found in
    // "row 10.".
    void show(int count)
    {
        rows.clear();
        for (int i = 0; i < count; ++i)
            rows.push_back(make<Row>("row " + QString::number(i) + "."));
        list->setData(rows, rendererOf<RowRenderer>);
        frames();
    }

    int drawings() const
    {
        int sum = 0;
        for (const auto& row : rows)
            sum += row->drawings;
        return sum;
    }

    int rowsWithPixels() const
    {
        return int(std::ranges::count_if(list->getStock(), [](const auto& item) { return item->liView() != nullptr; }));
    }

    // Aims at the middle of the row: row 18 at an offset of -1000 is touched at 50 - 1000 + 1080 +
    // 30 = 160. This holds while the rows above are all 60 high and there is no space before them.
    void tapRow(int index, double x = 10) { tap(x, top + list->getBoxY() + index * rowHeight + 30); }
    // Hands over the words and leaves none, so each check speaks of what came since the last one.
    QStringList taken() { return std::exchange(listener->heard, {}); }

    const double finger = Config::FINGER_SIZE();
    const std::shared_ptr<ExpandedList> list = make<ExpandedList>("Rows");
    const std::shared_ptr<Listener> listener = make<Listener>();
    std::vector<std::shared_ptr<Row>> rows {};
};

TEST_F(ListTest, drawsOnlyWhatIsSeen)
{
    show(1000);
    // 600 / 60 rows fit exactly, so the eleventh is not needed.
    EXPECT_EQ(drawings(), 10);
    EXPECT_TRUE(sees("row 9."));
    EXPECT_FALSE(sees("row 10."));

    // The 10 pixels cut row 500 at the top and let row 510 in at the bottom. That makes eleven
    // rows, all of them new: 10 + 11 = 21 drawings.
    list->setBoxY(-500.0 * rowHeight - 10);
    frames();
    EXPECT_EQ(drawings(), 21);
    EXPECT_EQ(rowsWithPixels(), 11);
    EXPECT_EQ(list->getFirstVisibleItemIndex(), 500);
    EXPECT_TRUE(sees("row 510."));

    // One row further only the new ones are drawn.
    list->setBoxY(list->getBoxY() - 2 * rowHeight);
    // Rows 511 and 512 came in and the nine that stayed kept their views. No frame has passed, so
    // the drawing is done within setBoxY().
    EXPECT_EQ(drawings(), 23);
}

TEST_F(ListTest, aNewWidthDrawsTheRowsAnew)
{
    show(3);
    list->setWidthAndHeight(2 * width, viewHeight);
    EXPECT_EQ(drawings(), 6);
    EXPECT_EQ(list->getStock()[0]->liView()->width(), 2 * width);
}

TEST_F(ListTest, aNewWidthIsLaidOutByTheNextScroll)
{
    show(100);
    list->setData(rows, rendererOf<FoldingRenderer>);
    // Rows without a view or with a hidden one are passed over. Any other must agree with its item
    // in height and place and with the list in width, which a view left from the old width does
    // not.
    const auto isDrawnInPlace = [this] {
        return std::ranges::all_of(list->getStock(), [this](const auto& item) {
            const auto view = item->liView();
            return !view || !view->visible()
                || (view->width() == list->width() && view->height() == item->height() && view->y() == item->y());
        });
    };
    list->scrollBottom();
    list->setWidthAndHeight(2 * width, viewHeight, false);
    list->scrollBottom();
    // At a width of 600 each row is 30 high, so the end is at 600 - 3000 = -2400. With the old
    // heights it would be -5400.
    EXPECT_EQ(list->getBoxY(), viewHeight - 100 * rowHeight / 2);
    EXPECT_TRUE(isDrawnInPlace());

    const auto topRow = [this] { return list->getFirstVisibleItemIndex(); };
    list->setWidthAndHeight(width, viewHeight, false);
    list->scrollToItem(rows[50]);
    EXPECT_EQ(topRow(), 50);
    list->setWidthAndHeight(2 * width, viewHeight, false);
    list->navigateToItem(30);
    EXPECT_EQ(topRow(), 30);
    EXPECT_TRUE(isDrawnInPlace());

    // Without a way to go, too.
    list->setBoxY(0);
    list->setData(std::vector(rows.begin(), rows.begin() + 3), rendererOf<FoldingRenderer>);
    list->setWidthAndHeight(width, viewHeight, false);
    // Three rows of 60 fit into 600, so there is no distance to scroll. The new layout must not
    // depend on a movement taking place.
    list->scrollBottom(true);
    EXPECT_TRUE(isDrawnInPlace());
}

TEST_F(ListTest, whatIsReadStaysInSightWhenThePhoneIsTurned)
{
    show(100);
    list->setData(rows, rendererOf<FoldingRenderer>);
    list->setBoxY(-50.5 * rowHeight);
    list->setWidthAndHeight(2 * width, viewHeight / 2);
    // The offset of -3030 lies halfway down row 50. Rows of half the height put the same spot at
    // -1515, and turning back must give the first value again without drift.
    EXPECT_EQ(list->getBoxY(), -50.5 * rowHeight / 2);
    list->setWidthAndHeight(width, viewHeight);
    EXPECT_EQ(list->getBoxY(), -50.5 * rowHeight);
}

TEST_F(ListTest, onlyWhatChangedIsMeasuredAgain)
{
    show(1000);
    FoldingRenderer::measured = 0;
    const auto measured = [] { return std::exchange(FoldingRenderer::measured, 0); };
    list->setData(rows, rendererOf<FoldingRenderer>);
    // No height measured for the former renderer is taken over.
    EXPECT_EQ(measured(), 1000);

    rows[3]->height = 2 * rowHeight;
    list->updateItem(rows[3]);
    EXPECT_EQ(measured(), 1);
    // 999 rows of 60 and one of 120.
    EXPECT_EQ(list->innerHeight(), 1001 * rowHeight);

    // Older rows come before the known ones, of which one has a new text.
    std::vector<std::shared_ptr<Row>> older {make<Row>("old")};
    older.insert(older.end(), rows.begin(), rows.end());
    rows[5]->text = "new";
    // A mark set by hand on the item of row 7. It must be found at 8 after one row came in above,
    // which shows that the item went along with its record.
    list->getItemByNum(7)->elementYPosition = 12;
    list->setData(older, rendererOf<FoldingRenderer>);
    // Measured are "old", which is unknown, and "new", whose key changed. Row 3 keeps its 120
    // without being asked, so 1001 rows make 1000 * 60 + 120 = 1002 * 60.
    EXPECT_EQ(measured(), 2);
    EXPECT_EQ(list->innerHeight(), 1002 * rowHeight);
    EXPECT_EQ(list->getItemByNum(8)->elementYPosition, 12);
    tapRow(0);
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap old 0"});

    list->refresh(true);
    // With true the known heights are dropped, even for rows whose keys are the same.
    EXPECT_EQ(measured(), 1001);
}

TEST_F(ListTest, lessSpaceAboveLeavesNoGapBelow)
{
    list->setStartVerticalSpace(300);
    show(20);
    list->scrollBottom();
    // The space lengthened the way down by 300. Keeping the old offset would leave 300 empty
    // pixels below row 19, so the list must move to the new end at -600.
    list->setStartVerticalSpace(0);
    EXPECT_EQ(list->getBoxY(), viewHeight - 20 * rowHeight);
}

TEST_F(ListTest, newsLeaveTheListWhereItWas)
{
    show(100);
    list->setBoxY(-1000);
    // At -1000 the rows 16 to 26 are in sight. The one taken out lies below them, so nothing seen
    // has to move.
    rows.erase(rows.begin() + 50);
    list->updateData(rows, rendererOf<RowRenderer>);
    EXPECT_EQ(list->getBoxY(), -1000);
    // The tap on a row must not get lost by a list that comes again unchanged.
    tapRow(18);
    list->updateData(rows, rendererOf<RowRenderer>);
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap row 18. 18"});
}

TEST_F(ListTest, keepsWithinItsEnds)
{
    show(20);
    const int end = viewHeight - 20 * rowHeight;
    // The end is at 600 - 1200 = -600. So -100 is kept, -650 is brought back to -600, and 30,
    // which would pull the first row down, becomes 0.
    for (auto [offset, result] : {std::pair {-100, -100}, {end - 50, end}, {30, 0}}) {
        list->setBoxY(offset);
        EXPECT_EQ(list->getBoxY(), result);
    }
    list->navigateToItem(3);
    EXPECT_EQ(list->getBoxY(), -3 * rowHeight);
    // The second argument is the distance kept above the row: 20 - 300 = -280.
    EXPECT_TRUE(list->scrollToItem(rows[5], 20));
    EXPECT_EQ(list->getBoxY(), 20 - 5 * rowHeight);
    // Rows are found by identity. This one has the text of row 7 but is another object, so the
    // answer is false and the offset stays.
    EXPECT_FALSE(list->scrollToItem(make<Row>("row 7."), 0));
    EXPECT_EQ(list->getBoxY(), 20 - 5 * rowHeight);
    list->scrollBottom(true);
    seconds(0.3);
    EXPECT_EQ(list->getBoxY(), end);
    // A list that stood at its end stays there: with a view of 700 the end is at 700 - 1200 =
    // -500.
    list->setWidthAndHeight(width, viewHeight + 100);
    EXPECT_EQ(list->getBoxY(), end + 100);

    show(3);
    list->scrollBottom();
    // The rows take 180 of 700 pixels. Aligning them with the bottom would need an offset of 520,
    // above the upper limit of 0.
    EXPECT_EQ(list->getBoxY(), 0);
}

TEST_F(ListTest, aRowThatGrewMovesThoseBelow)
{
    show(30);
    list->setBoxY(-5 * rowHeight);
    rows[6]->height = 200;
    list->updateItem(rows[6]);
    // Row 7 moves from 420 to 560. The offset can stay, since the row that grew lies below the top
    // edge, where row 5 begins.
    EXPECT_EQ(list->getItemByNum(7)->y(), 6 * rowHeight + 200);
    EXPECT_EQ(list->getBoxY(), -5 * rowHeight);

    // One of the same height is drawn alone.
    const int before = drawings();
    list->updateItemByIndex(7);
    list->updateItemByIndex(29);
    // Row 7 is in sight and drawn once more. Row 29 begins at 1880, far below the view that ends
    // at 900, so its update costs no drawing.
    EXPECT_EQ(drawings(), before + 1);
}

TEST_F(ListTest, anAppendedRowNeedNotBeOfTheData)
{
    show(2);
    list->appendItem(make<Row>("apart"), rendererOf<RowRenderer>);
    // The last argument makes the row part of the data. "apart" was left out, so data() holds 3
    // records, yet "joined" is told as row 3 because the index counts all rows on show.
    list->appendItem(make<Row>("joined"), rendererOf<RowRenderer>, {}, true);
    frames();
    EXPECT_TRUE(sees("apart"));
    EXPECT_EQ(list->data().size(), 3);
    tap("joined");
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap joined 3"});
}

TEST_F(ListTest, aFlingComesToRestWithinTheEnds)
{
    show(100);
    drag({100, 500}, {100, 100}, 100);
    // The finger is up, but the list still runs on.
    EXPECT_TRUE(list->getScrolling());
    const double released = list->getBoxY();
    rows[99]->height = 10;
    // Asks for a full measuring while the list runs. The 50 pixels that row 99 lost may not count
    // before the stop, or the end would shift under the moving list.
    list->refresh(true);
    const int height = list->innerHeight();
    frames(3);
    EXPECT_LT(list->getBoxY(), released);
    EXPECT_EQ(list->innerHeight(), height); // waits for the stop
    seconds(3);
    EXPECT_FALSE(list->getScrolling());
    EXPECT_EQ(list->innerHeight(), height - 50);
    EXPECT_EQ(taken().size(), 1);

    // Pulled down past the top it follows the finger, and comes back.
    list->setBoxY(0);
    // Forgets the offsets of the fling, so that the last one belongs to the pull.
    listener->offsets.clear();
    drag({100, 100}, {100, 500}, 1000);
    EXPECT_GT(listener->offsets.back(), 200);
    seconds(1);
    // The way back from past the top counts as one movement, so the stop is told once, at rest.
    EXPECT_EQ(taken(), QStringList {"stopped at 0"});
    EXPECT_EQ(list->getBoxY(), 0);
}

TEST_F(ListTest, newRowsUnderAFingerStayAtTheTop)
{
    show(100);
    press(100, 500);
    move(100, 300);
    move(100, 200);
    EXPECT_LT(list->getBoxY(), 0);
    // New records put the list back to the top while the finger is down. The rest of that drag
    // must neither move it again nor end as a tap or a stop.
    show(100);
    move(100, 100);
    release(100, 100);
    seconds(1);
    EXPECT_EQ(list->getBoxY(), 0);
    EXPECT_EQ(taken(), QStringList());
}

TEST_F(ListTest, aTapTellsTheRowAndItsZone)
{
    show(5);
    for (auto [x, zone] : {std::pair {10, "first"}, {30, "first"}, {50, "second"}, {70, ""}}) {
        tapRow(2, x);
        // The row is highlighted at once but the tap is told later, so that the highlight can be
        // seen. Both are over within 0.15 seconds.
        EXPECT_TRUE(rows[2]->wasPressed);
        EXPECT_EQ(taken(), QStringList());
        seconds(0.15);
        EXPECT_FALSE(rows[2]->wasPressed);
        EXPECT_EQ(taken(), QStringList {"tap row 2. 2"});
        EXPECT_EQ(list->getItemByNum(2)->getLastHitZone(), zone) << x;
        // Reading the zone clears it, so a second reading gives null. A null QString also equals
        // "", which is why the case of 70 can be compared like the others.
        EXPECT_TRUE(list->getItemByNum(2)->getLastHitZone().isNull());
    }
    // The second tap falls into the delay of the first. On the same row the two count as one; on
    // different rows, as below, both are told in their order.
    tapRow(2, 50);
    tapRow(2, 50); // by an unsteady finger
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap row 2. 2"});
    EXPECT_EQ(list->getItemByNum(2)->getLastHitZone(), "second");
    tapRow(1);
    tapRow(2); // while the phone is slow
    seconds(0.2);
    EXPECT_EQ(taken(), (QStringList {"tap row 1. 1", "tap row 2. 2"}));

    // One pixel below the last of the five rows, where there is nothing to tap.
    tap(10, top + 5 * rowHeight + 1);
    tapRow(1);
    show(5); // the tapped row is gone
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList());

    tapRow(2);
    // Row 2 moves to place 1. The waiting tap belongs to the record, so it is told with the new
    // index, and the second touch on that record makes no second tap.
    std::rotate(rows.begin(), rows.begin() + 1, rows.end());
    list->setData(rows, rendererOf<RowRenderer>); // it has only moved
    tapRow(1); // by an unsteady finger
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap row 2. 1"});
    // The zone is that of the later touch or the earlier one alike, since both were at x 10.
    EXPECT_EQ(list->getItemByNum(1)->getLastHitZone(), "first");
}

TEST_F(ListTest, aFingerMeansTheRowItWasPutOn)
{
    show(40);
    const auto addAbove = [this](List::Stays stays) {
        rows.insert(rows.begin(), make<Row>("new"));
        list->updateData(rows, rendererOf<RowRenderer>, {}, stays);
    };
    // The finger is on row 2 at y 200. After the insertion row 1 lies under it, yet the release
    // must tell row 2, now at index 3.
    press(50, top + 2 * rowHeight + 30);
    addAbove(List::Stays::Offset);
    release(50, top + 2 * rowHeight + 30);
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap row 2. 3"});
    EXPECT_EQ(list->getItemByNum(3)->getLastHitZone(), "second");

    press(50, top + 2 * rowHeight + 30);
    list->updateData(QList {rows[0]}, rendererOf<RowRenderer>);
    release(50, top + 2 * rowHeight + 30);
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList()) << "the row has gone";
    list->updateData(rows, rendererOf<RowRenderer>);

    // A drag goes on from where the rows are now.
    list->setBoxY(-10 * rowHeight - 20);
    press(100, 500);
    addAbove(List::Stays::FirstRow);
    // FirstRow shifts the offset by the height that came in above, from -620 to -680, so the rows
    // in sight do not jump.
    EXPECT_EQ(list->getBoxY(), -11 * rowHeight - 20);
    // The first finger's width only starts the drag. The 10 pixels after it are what moves the
    // list, from -680 to -690.
    move(100, 500 - finger);
    move(100, 500 - finger - 10);
    EXPECT_EQ(list->getBoxY(), -11 * rowHeight - 30);
    release(100, 500 - finger - 10);
}

TEST_F(ListTest, aFingerMeansItsRowAlsoWhenThoseAboveChange)
{
    list->S_ITEM_HOLD.add(bind<&Listener::onHold>(listener.get()));
    // Each change shifts the rows during the press. With row 0 at 5 pixels, row 2 spans 65 to 125
    // and the finger at 150 is over row 3, but the hold must still name row 2.
    const std::pair<const char*, std::function<void()>> changes[] {
        {"a lower row", [this] { list->updateItem(rows[0]); }},
        {"all anew", [this] { list->refresh(true); }},
        {"space above", [this] { list->setStartVerticalSpace(70); }},
    };
    for (const auto& [name, change] : changes) {
        // Takes back the space a former case may have left, since the finger is placed as if there
        // were none.
        list->setStartVerticalSpace(0);
        show(5);
        press(10, top + 2 * rowHeight + 30);
        rows[0]->height = 5;
        change();
        seconds(1.2);
        release(10, top + 2 * rowHeight + 30);
        seconds(0.2);
        EXPECT_EQ(taken(), QStringList {"hold 2"}) << name;
    }
}

TEST_F(ListTest, aLongPressIsAHoldOnlyForWhoListens)
{
    show(5);
    const auto pressLong = [this] {
        press(10, top + 30);
        seconds(1.2);
        release(10, top + 30);
        seconds(0.2);
        return taken();
    };
    // With nobody listening for holds a long press is still a tap, told on release. The same
    // gesture gives just the hold once there is a listener.
    EXPECT_EQ(pressLong(), QStringList {"tap row 0. 0"});
    list->S_ITEM_HOLD.add(bind<&Listener::onHold>(listener.get()));
    EXPECT_EQ(pressLong(), QStringList {"hold 0"});
}

TEST_F(ListTest, aButtonAboveTheRowsKeepsItsTapsAlone)
{
    show(100);
    const auto button = make<BitmapButton>();
    button->setBitmapData(make<ImageBitmapData>("button", 50, 50, false, 0xFF00FF00));
    // Lets a drag that begins on the button move the list below. A plain tap stays with the
    // button, so "up" is heard and no row.
    button->scrollAlong();
    button->tapCallback = bind<&Listener::onUp>(listener.get());
    button->setPosition(100, 300);
    button->activate();
    stage().addChild(button);

    tap(120, 320);
    seconds(1);
    EXPECT_EQ(taken(), QStringList({"up"}));
    drag({120, 320}, {120, 100});
    seconds(2);
    EXPECT_LT(list->getBoxY(), -100);
    EXPECT_FALSE(taken().contains("up"));
}

TEST_F(ListTest, touchesCountBelowThePaddingAlone)
{
    show(5);
    // The first 60 pixels of the list are deaf now, which is exactly row 0 at the top offset.
    list->setActivityPadding(rowHeight);
    tapRow(0);
    tapRow(1);
    seconds(0.2);
    EXPECT_EQ(taken(), QStringList {"tap row 1. 1"});
}

TEST_F(ListTest, aSwipedRowOffersItsActions)
{
    show(5);
    rows[1]->canBeDeleted = true;
    // Gives the way the row was shifted to the left, as a positive number. The drag also sinks by
    // 2 pixels, so it need not be perfectly level to count as a swipe.
    const auto swipe = [this](int row) {
        drag({280, top + row * rowHeight + 30.0}, {280 - 3 * finger, top + row * rowHeight + 32.0});
        seconds(0.3);
        return -list->getItemByNum(row)->liView()->x();
    };
    EXPECT_EQ(swipe(1), 0); // not allowed
    seconds(0.3);
    // Throws away whatever the refused swipe told.
    taken();
    list->setContextAvaliable(true);
    EXPECT_EQ(swipe(0), 0);
    // The row stops at the width of its single action, 1.5 fingers, though the finger went 3.
    EXPECT_EQ(swipe(1), int(1.5 * finger));
    tapRow(3); // closes it, and is no tap
    seconds(0.3);
    EXPECT_EQ(list->getItemByNum(1)->liView()->x(), 0);
    EXPECT_EQ(taken(), QStringList());

    swipe(1);
    // The text is "Delete" in the action and shown in capitals. The choice comes as an ordinary
    // tap on the row, and the type of the action is read as its zone.
    tap("DELETE");
    seconds(0.3);
    EXPECT_EQ(taken(), QStringList {"tap row 1. 1"});
    EXPECT_EQ(list->getItemByNum(1)->getLastHitZone(), "delete");
    EXPECT_EQ(list->getItemByNum(1)->liView()->x(), 0);

    // On a turned phone nothing is left of the menu.
    swipe(1);
    list->setWidthAndHeight(2 * width, viewHeight);
    EXPECT_EQ(list->getItemByNum(1)->liView()->x(), 0);
    // Where the menu would be at the new width. A tap here must be a plain one without a zone.
    tap(2 * width - 10, top + rowHeight + 30);
    seconds(0.3);
    EXPECT_EQ(taken(), QStringList {"tap row 1. 1"});
    EXPECT_TRUE(list->getItemByNum(1)->getLastHitZone().isNull());
}

TEST_F(ListTest, aRendererThatFailsCostsItsRowAlone)
{
    const std::vector<std::shared_ptr<Row>> records {make<Row>("broken"), make<Row>("sound")};
    list->setData(records, rendererOf<RowRenderer>);
    frames();
    EXPECT_TRUE(sees("sound"));
}

TEST_F(ListTest, rowsOnShowHoldTheirPictures)
{
    PictureServer server;
    server.files["a"] = Pixels(30, 20, false, 0xFF336699).toPng();
    show(100);
    rows[0]->url = server.url("a");
    // The names say which fields hold addresses of pictures to load. Loading takes time, so the
    // first drawing still finds none.
    list->setData(rows, rendererOf<RowRenderer>, {"avatarURL"});
    EXPECT_EQ(rows[0]->avatar, nullptr);
    EXPECT_TRUE(untilTrue([this] { return rows[0]->avatar != nullptr; }));
    // Taken while the row is on show and the list counts as a user of the picture. Once the row
    // has left, the count must fall.
    const int uses = rows[0]->avatar->useCount();
    list->scrollBottom();
    frames(2); // another row may want it in the next one
    EXPECT_LT(rows[0]->avatar->useCount(), uses);
    ImageManager::disposeNowAllImages();
}

TEST_F(ListTest, picturesComeWithTheConnection)
{
    PictureServer server;
    server.files["api"] = R"({"status":{"error":false},"data":1})";
    server.files["a"] = Pixels(30, 20, false, 0xFF336699).toPng();
    Settings::set("URL_PHP_CORE_SERVER", server.url("api"));
    NetworkManager::init();
    Reachability::setNetwork(false);
    show(1);
    rows[0]->url = server.url("a");
    list->setData(rows, rendererOf<RowRenderer>, {"avatarURL"});
    seconds(40); // it is not tried again by itself any more
    EXPECT_EQ(rows[0]->avatar, nullptr);
    // Nothing is done to the list itself: the return of the network alone must bring the picture.
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([this] { return rows[0]->avatar != nullptr; }));
    ImageManager::disposeNowAllImages();
}

TEST_F(ListTest, aPictureFadesInWhenItComes)
{
    PictureServer server;
    server.files["b"] = Pixels(30, 20, false, 0xFF336699).toPng();
    show(1);
    rows[0]->url = server.url("b");
    // The second list of names says which pictures fade in.
    list->setData(rows, rendererOf<RowRenderer>, {"avatarURL"}, {"avatarURL"});
    const auto opacity = [this] {
        // Draws the row's view alone and takes the top byte of the pixel, its alpha, from 0 for
        // nothing to 255 for a full picture.
        Pixels row(width, rowHeight);
        row.draw(*list->getItemByNum(0)->liView());
        return row.pixel(220, 30) >> 24;
    };
    EXPECT_TRUE(untilTrue([this] { return rows[0]->avatar != nullptr; }));
    EXPECT_LT(opacity(), 50u);
    seconds(0.2);
    // Drawing the row again must neither restart the fade, which would fall below 50, nor end it
    // at once.
    list->refresh(); // goes on
    EXPECT_GT(opacity(), 50u);
    EXPECT_LT(opacity(), 250u);
    seconds(0.6);
    EXPECT_EQ(opacity(), 255u);
    // A fade that is over stays over when the row is drawn again.
    list->refresh();
    EXPECT_EQ(opacity(), 255u);
    ImageManager::disposeNowAllImages();
}

TEST_F(ListTest, aPullPastTheEndAsksForMoreOnce)
{
    list->S_ASK_REFRESH.add(bind<&Listener::onAsked>(listener.get()));
    show(20);
    list->scrollBottom();
    const double end = list->getBoxY();
    // Drags from the end by the given number of fingers plus 0.8, so pull(0.5) moves 1.3 fingers.
    // Says whether more was asked for since the last check.
    const auto pull = [this](double fingers) {
        // What a tap may move does not count.
        drag({100, 600}, {100, 600 - (fingers + 0.8) * finger}, 1000);
        seconds(1);
        return taken().contains("more");
    };
    EXPECT_FALSE(pull(2)); // all pages are there
    list->totalPages = 2;
    EXPECT_FALSE(pull(0.5));
    EXPECT_TRUE(pull(2));
    // The request stands until new data comes, so a second pull asks nothing.
    EXPECT_FALSE(pull(2));
    EXPECT_LT(list->getBoxY(), end); // the spinner is in sight

    rows.push_back(make<Row>("one more"));
    rows.push_back(make<Row>("and another"));
    // Takes the whole list, with the 20 known rows in front. The spinner goes and the list rests
    // at -600, no longer its end, so the two new rows begin just below the view.
    list->appendData(rows, rendererOf<RowRenderer>);
    EXPECT_EQ(list->getBoxY(), end);
}
