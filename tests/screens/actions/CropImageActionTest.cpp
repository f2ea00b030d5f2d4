/*
 * Runs the action that lets the user cut a piece out of a picture, from the preview to the tap on
 * its button. run() starts an action and returns with the preview open; the test then taps, and
 * the outcome lands in piece or failure. Both are emptied at each run, so one test can run several
 * actions.
 */
#include "screens/actions/CropImageAction.h"

#include "gui/tools/ImagePreviewCrop.h"
#include "support/StageTest.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
class CropImageActionTest : public StageTest {
protected:
    CropImageActionTest()
    {
        pose("android", 420, {1080, 1920});
        ImagePreviewCrop::setStage(&stage());
    }

    void run(const std::shared_ptr<CropImageAction>& action, const std::shared_ptr<Object>& data)
    {
        // Holds the action beyond run(), since callers may pass a temporary and the tap comes
        // later.
        running = action;
        piece.reset();
        failure.reset();
        // As a chain does, which ends each action as soon as it has reported.
        action->getSuccessSignal()->add(bound(action.get(), [this](const std::shared_ptr<Object>& result) {
            piece = std::dynamic_pointer_cast<ImageBitmapData>(result);
            running->dispose();
        }));
        action->getFailSignal()->add(bound(action.get(), [this](const std::shared_ptr<Object>& reason) {
            failure = TextValue::of(reason);
            running->dispose();
        }));
        action->setData(data);
        action->execute();
        frames();
    }

    std::shared_ptr<IAction> running {};
    std::shared_ptr<ImageBitmapData> piece {};
    // Without a value no failure was reported, which differs from one reported with an empty text.
    std::optional<QString> failure {};
};
}

TEST_F(CropImageActionTest, thePieceIsNoLargerThanAsked)
{
    struct Case {
        QSize picture;
        std::shared_ptr<CropImageAction> action;
        QSize piece;
    };
    // A piece is cut down to the limit but not enlarged: 1000 stays 1000 under a limit of 1242,
    // 300 becomes 200 under 200, and without arguments 3200 becomes 3000.
    for (const Case& one : {
             Case {{1000, 1000}, make<CropImageAction>(1242, 1242), {1000, 1000}},
             Case {{300, 300}, make<CropImageAction>(200, 200, 1), {200, 200}},
             Case {{3200, 3200}, make<CropImageAction>(), {3000, 3000}},
         }) {
        const auto picture = make<ImageBitmapData>("picked", one.picture.width(), one.picture.height());
        run(one.action, picture);
        tap("OK");
        ASSERT_TRUE(piece);
        EXPECT_EQ(piece->rect().size(), one.piece) << one.piece.width() << " x " << one.piece.height();
        // The action disposes of the picture it was given, so a caller can't use it afterwards.
        EXPECT_TRUE(picture->isDisposed());
        EXPECT_FALSE(ImagePreviewCrop::isShowing());
    }
}

TEST_F(CropImageActionTest, failsWithAWordOnlyWithoutAPicture)
{
    run(make<CropImageAction>(), nullptr);
    EXPECT_EQ(failure, "Select from gallery error");
    run(make<CropImageAction>(), make<ImageBitmapData>("picked", 500, 500));
    tap("CANCEL");
    // Cancelling is reported too, but with no words to show.
    EXPECT_EQ(failure, "");
    EXPECT_FALSE(ImagePreviewCrop::isShowing());
}
