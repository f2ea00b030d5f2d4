#include "utils/FrameWork.h"
#include "support/StageTest.h"

class FrameWorkTest : public StageTest {};

TEST_F(FrameWorkTest, whatFailsDoesNotComeAgain)
{
    FrameWork::run([]() -> bool { throw std::runtime_error("damaged"); }, [] { ADD_FAILURE() << "never done"; });
    EXPECT_THROW(frames(), std::runtime_error);
    EXPECT_NO_THROW(frames(3));
}
