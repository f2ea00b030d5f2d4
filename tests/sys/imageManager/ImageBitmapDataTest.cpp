/*
 * Checks who may free a bitmap's pixels and when: the last holder, a forced call, or the writer
 * that still needs them for the disk. It also covers copying, unscrambling and the registry for
 * debugging. Several of these rest on static state, such as the asset count, the save callbacks
 * and the debug switch, which lives on from one test to the next.
 */
#include "sys/imageManager/ImageBitmapData.h"

#include "sys/imageManager/ImageSaves.h"

#include <gtest/gtest.h>

namespace {
constexpr const char* address = "https://localhost/6/image.jpg";

std::shared_ptr<ImageBitmapData> photo(const QString& name = address)
{
    return make<ImageBitmapData>(name, 4, 4, true, 0xFF112233);
}
}

TEST(ImageBitmapDataTest, lastHolderFrees)
{
    // A side of 0 is raised to 1.
    EXPECT_EQ(make<ImageBitmapData>("", 0, 5)->rect(), QRect(0, 0, 1, 5));
    const auto bitmap = photo();
    bitmap->incUseCount();
    bitmap->incUseCount();
    // Each dispose() gives back one use, and the second one frees. disposeNow() below frees in
    // spite of two uses.
    bitmap->dispose();
    EXPECT_FALSE(bitmap->isDisposed());
    bitmap->dispose();
    EXPECT_TRUE(bitmap->isDisposed());

    const auto held = photo();
    held->incUseCount();
    held->incUseCount();
    held->disposeNow();
    EXPECT_TRUE(held->isDisposed());
}

TEST(ImageBitmapDataTest, assetsStay)
{
    const int before = ImageBitmapData::assets();
    const auto asset = make<ImageBitmapData>("Asset", 2, 2, true, 0, true);
    EXPECT_TRUE(asset->decrypted());
    EXPECT_EQ(ImageBitmapData::assets(), before + 1);
    const auto later = photo();
    later->setIsAsset(true);
    for (const auto& bitmap : {asset, later}) {
        bitmap->disposeNow();
        EXPECT_FALSE(bitmap->isDisposed());
    }
}

TEST(ImageBitmapDataTest, writerKeepsThePixels)
{
    // Stands in for the writer. The name may carry "fromStore." in front, while the signal below
    // names the bare address, and both must mean the same picture.
    ImageSaves::isInSaveProcess = [](const QString& name) { return name.endsWith(address); };
    for (const bool heldAgain : {false, true}) {
        const auto bitmap = photo(QStringLiteral("fromStore.") + address);
        bitmap->setSaving(true);
        bitmap->dispose();
        ImageSaves::S_IMAGE_SAVED.invoke("another");
        EXPECT_FALSE(bitmap->isDisposed());
        // A use that is added while the writer is at work must outlive the end of saving.
        if (heldAgain)
            bitmap->incUseCount();
        ImageSaves::S_IMAGE_SAVED.invoke(address);
        EXPECT_EQ(bitmap->isDisposed(), !heldAgain);
    }
    // Signed out: the writer lets go of its queue.
    const auto dropped = photo();
    dropped->setSaving(true);
    dropped->dispose();
    // No signal comes in this case, so clearing the mark has to carry out the disposal that was
    // put off.
    dropped->setSaving(false);
    EXPECT_TRUE(dropped->isDisposed());
    EXPECT_EQ(ImageSaves::S_IMAGE_SAVED.callBacksCount(), 0);
}

TEST(ImageBitmapDataTest, copyTakesTheSourceOver)
{
    const auto target = photo();
    target->setDecryptionStatus();
    const auto source = make<ImageBitmapData>("source", 2, 2, true, 0x80FF0000);
    target->copyBitmapData(source);
    // The pixel is replaced with its transparency and not blended with what was there. Outside the
    // source's 2 x 2 pixels the target keeps its own.
    EXPECT_EQ(target->pixel(1, 1), 0x80FF0000);
    EXPECT_EQ(target->pixel(2, 2), 0xFF112233);
    EXPECT_TRUE(source->isDisposed());
    EXPECT_FALSE(target->decrypted());
    // A source that is already freed and the target itself are both passed over. Freeing the
    // source after a copy onto itself would destroy the target.
    target->copyBitmapData(source);
    target->copyBitmapData(target);
    EXPECT_EQ(target->pixel(1, 1), 0x80FF0000);
}

TEST(ImageBitmapDataTest, scrambleIsUndoneOnce)
{
    const auto bitmap = photo();
    bitmap->fill({0, 0, 2, 2}, 0xFFFF0000);
    // This order swaps tiles 0 and 3 and so undoes itself: if the second call did any work, red
    // would be back at the top left.
    const std::vector<int> tiles {3, 1, 2, 0};
    bitmap->decrypt(tiles);
    EXPECT_EQ(bitmap->pixel(3, 3), 0xFFFF0000);
    bitmap->decrypt(tiles);
    EXPECT_EQ(bitmap->pixel(3, 3), 0xFFFF0000);
}

TEST(ImageBitmapDataTest, registryOfTheDebugSwitch)
{
    // -1 means that nothing is counted while the switch is off.
    EXPECT_EQ(ImageBitmapData::totalBitmapsSize(), -1);
    ImageBitmapData::isDebug = true;
    const auto used = photo();
    used->incUseCount();
    const auto first = photo();
    const auto second = photo();
    EXPECT_EQ(ImageBitmapData::activeBitmaps(), 3);
    // 4 x 4 pixels of 4 bytes each make 64.
    EXPECT_EQ(ImageBitmapData::totalBitmapsSize(), 3 * 64);
    // Frees an older bitmap that nobody uses but leaves the newest one, whose user may be about to
    // take it.
    ImageBitmapData::checkImages();
    EXPECT_TRUE(first->isDisposed());
    EXPECT_FALSE(second->isDisposed());
    ImageBitmapData::isDebug = false;
}
