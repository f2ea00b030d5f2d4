/*
 * Tests writing pictures to the store directory: the bytes of a file, what is refused, the order
 * of those waiting, and when memory and disk space are given back. A test hands pictures to
 * ImageSaver, the fixture gathers the addresses S_IMAGE_SAVED reports, and waitFor holds the test
 * until they have come. The helper's pictures carry one use, so disposing of one shows whether the
 * saver still holds its own.
 */
#include "sys/imageManager/ImageSaver.h"

#include "platform/Background.h"
#include "platform/Files.h"
#include "support/StageTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/imageManager/ImageSaves.h"
#include "sys/store/Store.h"

#include <QDateTime>
#include <QFile>

class ImageSaverTest : public StageTest {
protected:
    ImageSaverTest()
    {
        ImageSaves::S_IMAGE_SAVED.add(bound(owner.get(), [this](const QString& url) { saved += url; }));
    }

    static std::shared_ptr<ImageBitmapData> picture(const QString& url, int width = 100)
    {
        auto bitmap = make<ImageBitmapData>(url, width, 50, true, 0x80102030);
        bitmap->incUseCount();
        return bitmap;
    }
    static std::optional<QByteArray> file(const QString& name)
    {
        return Files::read(Store::storeDirectory() + '/' + name);
    }

    // Fails on a surplus too: once the count is reached, a short further wait must bring no more
    // signals.
    bool waitFor(int count)
    {
        return untilTrue([&] { return saved.size() == count; })
            && !untilTrue([&] { return saved.size() > count; }, 0.1);
    }

    QStringList saved {};
    std::shared_ptr<Sprite> owner = make<Sprite>();
};

TEST_F(ImageSaverTest, aFileHoldsThePlainPixels)
{
    ImageSaver::saveImage("pixels.bmd", picture("url"), "url");
    ASSERT_TRUE(waitFor(1));
    const QByteArray bytes = file("pixels.bmd").value_or(QByteArray());
    // 100 x 50 pixels of 4 bytes make 20,000, after 8 bytes for width 0x64 and height 0x32, high
    // byte first. The colour keeps its alpha in front and is not multiplied by it.
    EXPECT_EQ(bytes.size(), 20'008);
    EXPECT_EQ(bytes.left(12).toHex(),
        "0000006400000032"
        "80102030");
}

TEST_F(ImageSaverTest, whatIsTooLargeToBeReadIsNotWritten)
{
    // A width of 2001 is refused and 2000 still passes. The refused one gives no signal either, so
    // only one is awaited.
    ImageSaver::saveImage("larger", picture("larger", 2001), "larger");
    ImageSaver::saveImage("largest", picture("largest", 2000), "largest");
    ASSERT_TRUE(waitFor(1));
    EXPECT_TRUE(file("largest"));
    EXPECT_FALSE(file("larger"));
}

TEST_F(ImageSaverTest, theNewestComesFirstAndNoneTwice)
{
    const auto waiting = picture("3");
    ImageSaver::saveImage("first", picture("1"), "1");
    ImageSaver::saveJPEGImageData("second", "bytes", "2");
    ImageSaver::saveImage("third", waiting, "3");
    // A name that waits or is being written is not taken again, so "again" must not turn up among
    // the saved addresses.
    ImageSaver::saveImage("third", picture("again"), "again");
    ImageSaver::saveImage("first", picture("again"), "again");
    const auto freed = picture("freed");
    ImageSaver::saveImage("freed", freed, "other address");
    freed->dispose();
    EXPECT_EQ(ImageSaver::getItemInSaveProcess("second").imageData, "bytes");
    EXPECT_EQ(ImageSaver::getItemInSaveProcess("third").bitmap, waiting);

    // Deciphered in place while it waits, and let go.
    waiting->setDecryptionStatus();
    waiting->dispose();
    EXPECT_FALSE(waiting->isDisposed());

    ASSERT_TRUE(waitFor(3));
    // The first was under way before the others came; of those left waiting, 3 is newer than 2.
    EXPECT_EQ(saved, QStringList({"1", "3", "2"}));
    EXPECT_TRUE(waiting->isDisposed());
    EXPECT_TRUE(file("!third"));
    EXPECT_EQ(file("~second"), "bytes");
    EXPECT_FALSE(file("freed"));
}

TEST_F(ImageSaverTest, theEndOfASessionDropsWhatWaits)
{
    const auto waiting = picture("2");
    ImageSaver::saveImage("running", picture("1"), "1");
    ImageSaver::saveImage("waiting", waiting, "2");
    waiting->dispose();
    SessionEnd::come();
    // Dropping the queue gives back the saver's use at once, while the picture already being
    // written is still finished and reported.
    EXPECT_TRUE(waiting->isDisposed());
    ASSERT_TRUE(waitFor(1));
    EXPECT_FALSE(file("waiting"));
}

TEST_F(ImageSaverTest, aSlowDiskDoesNotFillTheMemory)
{
    std::vector<std::shared_ptr<ImageBitmapData>> pictures;
    for (int i = 0; i < 10; ++i) {
        const QString name = QString::number(i);
        pictures.push_back(make<ImageBitmapData>(name, 2000, 2000));
        ImageSaver::saveImage(name, pictures.back(), name);
        pictures.back()->dispose();
    }
    // Each picture takes 2000 x 2000 x 4 bytes, 16 MB. At most five of the ten may still be in
    // memory, the last one among them.
    EXPECT_LT(std::ranges::count(pictures, false, &ImageBitmapData::isDisposed), 6);
    EXPECT_FALSE(pictures.back()->isDisposed());
    ASSERT_TRUE(untilTrue([&] { return saved.contains("9"); }));
}

// A group's picture in one colour is small to send, and large here.
TEST_F(ImageSaverTest, pixelsDoNotFillThePhone)
{
    constexpr int megabyte = 1024 * 1024;
    const auto keep = [](const QString& name, int megabytes, int daysAgo) {
        QFile stored(Store::storeDirectory() + '/' + name);
        EXPECT_TRUE(stored.open(QIODevice::WriteOnly) && stored.resize(qint64(megabytes) * megabyte)); // takes no room
        stored.setFileTime(QDateTime::currentDateTime().addDays(-daysAgo), QFileDevice::FileModificationTime);
    };
    const auto isThere = [](const QString& name) { return QFile::exists(Store::storeDirectory() + '/' + name); };
    keep("~enciphered.bmd", 500, 9);
    keep("chats.dta", 500, 9);
    keep("oldest.bmd", 30, 8);
    keep("!older.bmd", 30, 7);
    keep("newer.bmd", 230, 1);
    const auto save = [this](const QString& name, int side) {
        ImageSaver::saveImage(name, make<ImageBitmapData>(name, side, side), name);
        // The size is read after saveImage, so the signal has to come later than that call.
        EXPECT_TRUE(waitFor(int(saved.size()) + 1));
        EXPECT_TRUE(untilTrue([] { return !Background::isBusy(); }));
    };
    save("small.bmd", 50);
    EXPECT_TRUE(isThere("oldest.bmd")) << "290 MB are not too many";

    save("large.bmd", 2000);
    // 290 MB and about 15 for the large picture are too many. Without the oldest 275 would remain,
    // yet the next oldest goes too: clearing aims below the amount that sets it off. The ~ and
    // .dta files neither count nor go.
    for (const auto& [name, stays] : {std::pair {"oldest.bmd", false}, {"!older.bmd", false}, {"newer.bmd", true},
             {"large.bmd", true}, {"~enciphered.bmd", true}, {"chats.dta", true}})
        EXPECT_EQ(isThere(name), stays) << name;
}
