/*
 * Takes items of a local class from the pool, sets their flags by hand and checks which one comes
 * next.
 */
#include "sys/pool/Pool.h"
#include "sys/pool/IPoolItem.h"

#include <gtest/gtest.h>

TEST(PoolTest, givesTheLastFreeItemAndNeverADisposedOne)
{
    class Item : public Object, public IPoolItem {
    public:
        bool inUse() const override { return used; }
        void setInUse(bool inUse) override { used = inUse; }
        bool isDisposed() const { return disposed; }
        bool used = false;
        bool disposed = false;
    };

    const auto first = Pool::getItem<Item>();
    const auto second = Pool::getItem<Item>();
    const auto third = Pool::getItem<Item>();
    EXPECT_TRUE(first->inUse());
    EXPECT_NE(first, second);
    EXPECT_NE(second, third);

    first->setInUse(false);
    third->setInUse(false);
    // Two are free, first and third, and the later one is given.
    EXPECT_EQ(Pool::getItem<Item>(), third);

    first->disposed = true;
    // Now first is the only free one, so just its disposal keeps it back.
    EXPECT_NE(Pool::getItem<Item>(), first);
}
