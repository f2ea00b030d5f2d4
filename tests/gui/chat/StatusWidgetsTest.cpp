/*
 * Checks when the row of writing users disposes of itself and which words an upload shows on its
 * way.
 */
#include "gui/imagesUploaderStatus/ImagesUploaderStatus.h"
#include "gui/userWriting/UserWriting.h"
#include "support/StageTest.h"

class StatusWidgetsTest : public StageTest {};

TEST_F(StatusWidgetsTest, writingEndsWithTheLastWriter)
{
    const auto row = make<UserWriting>();
    row->addUser("u1");
    row->addUser("u2");
    row->removeUser("u1");
    seconds(5);
    EXPECT_FALSE(row->isDisposed());
    // Naming a user again starts his time anew: he is still there 11 seconds after the first call,
    // and gone 8.5 seconds after this one.
    row->addUser("u2");
    seconds(6);
    EXPECT_FALSE(row->isDisposed()) << "he went on typing";
    seconds(2.5);
    EXPECT_TRUE(row->isDisposed());
}

TEST_F(StatusWidgetsTest, anUploadTellsItsWay)
{
    const auto row = make<ImagesUploaderStatus>(nullptr);
    stage().addChild(row);
    row->update({});
    EXPECT_TRUE(sees("waiting"));
    // 200 of 300 is 66.67 percent, which is cut and not rounded.
    row->update(FileUploader::STATUS_PROGRESS, {.total = 300, .sent = 200});
    EXPECT_TRUE(sees("uploading: 66%"));
    row->update(FileUploader::STATUS_PROGRESS, {});
    EXPECT_TRUE(sees("uploading: 0%"));
}
