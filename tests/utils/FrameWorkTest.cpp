/*
 * A slice that throws is dropped: five frames later it has run once, and its completion callback
 * has not been called.
 */
#include "utils/FrameWork.h"
#include "support/StageTest.h"

class FrameWorkTest : public StageTest {};

TEST_F(FrameWorkTest, whatFailsDoesNotComeAgain)
{
    errorsExpected = true;
    int slices = 0;
    const auto slice = [&slices]() -> bool {
        ++slices;
        throw std::runtime_error("damaged");
    };
    FrameWork::run(slice, [] { ADD_FAILURE() << "it was never done"; });
    frames(5);
    EXPECT_EQ(slices, 1);
}
