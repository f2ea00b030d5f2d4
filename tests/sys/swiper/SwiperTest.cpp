/*
 * Presses and releases at chosen points of the stage and checks which direction the swiper
 * reports, if it reports one. The swiper must be initialised with the stage and activated before
 * the first press.
 */
#include "sys/swiper/Swiper.h"
#include "Config.h"
#include "support/StageTest.h"

class SwiperTest : public StageTest {
protected:
    class Listener : public Object {
    public:
        void onSwipe(const QString& direction) { last = direction; }
        QString last {};
    };

    void SetUp() override
    {
        Swiper::init(&stage());
        swiper->S_ON_SWIPE.add(bind<&Listener::onSwipe>(listener.get()));
        swiper->activate();
    }

    QString swipe(QPointF from, QPointF way, double time = 0.2)
    {
        // Cleared first, so an empty result means that this swipe reported nothing.
        listener->last.clear();
        press(from.x(), from.y());
        seconds(time);
        release(from.x() + way.x(), from.y() + way.y());
        return listener->last;
    }

    const double finger = Config::FINGER_SIZE();
    const std::shared_ptr<Swiper> swiper = make<Swiper>("TestScreen");
    const std::shared_ptr<Listener> listener = make<Listener>();
};

TEST_F(SwiperTest, directionOfTheLongerWay)
{
    // A way half a pixel short of the finger size is no swipe. Equal ways count as vertical, and
    // so do 120.9 and 120.2, whose difference is below one pixel.
    const struct {
        QPointF way;
        const char* direction;
    } cases[] = {
        {{finger, 0}, "swipe_right"},
        {{-finger, 0}, "swipe_left"},
        {{finger - 0.5, 10}, ""},
        {{120.9, 120.2}, "swipe_down"},
        {{2 * finger, -2 * finger}, "swipe_up"},
    };
    for (const auto& row : cases)
        EXPECT_EQ(swipe({200, 400}, row.way), row.direction) << row.way.x() << ' ' << row.way.y();
    // The same way as in the first row, but the finger stays down too long.
    EXPECT_EQ(swipe({200, 400}, {finger, 0}, 1.1), "");
}

TEST_F(SwiperTest, onlyThePressMustBeWithinTheBounds)
{
    swiper->setBounds(200, 100, &stage(), 0, 300);
    EXPECT_EQ(swipe({100, 299}, {0, 90}), "");
    // The bounds begin at y 300, so this press is just inside although its release at 210 is
    // outside.
    EXPECT_EQ(swipe({100, 300}, {0, -90}), "swipe_up");
}

TEST_F(SwiperTest, aDisposedOneIsSilent)
{
    press(100, 100);
    // Disposed between press and release, it must drop the swipe already begun.
    swiper->dispose();
    release(300, 100);
    EXPECT_EQ(listener->last, "");
    EXPECT_EQ(swipe({100, 100}, {200, 0}), "");
}
