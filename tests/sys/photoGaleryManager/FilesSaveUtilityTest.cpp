/*
 * Saves a picture on a posed Android phone, desktop and iPhone and checks where it ends up and how
 * often that is reported. Each test calls start first, as the platform must be set before the
 * native extension is prepared; the signal then counts the saves. The files are real ones in the
 * device's folders, so the destructor removes them.
 */
#include "sys/photoGaleryManager/FilesSaveUtility.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhoneSide.h"
#include "support/StageTest.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "utils/Digest.h"

namespace {
const QString url = "https://example.org/a.jpg";
int saves;

class FilesSaveUtilityTest : public StageTest {
protected:
    FilesSaveUtilityTest()
    {
        saves = 0;
        FilesSaveUtility::signalOnImageSaved.add(+[] { ++saves; });
    }
    ~FilesSaveUtilityTest() override
    {
        // These are shared by the whole program; left as they are, the next test would begin with
        // this one's platform and pictures.
        MobileGui::mte = nullptr;
        MobileGui::androidExtension = nullptr;
        Device::facts().picturesFolder.clear();
        Files::remove(Device::galleryFolder());
        Files::remove(Device::documentsFolder());
    }

    void start(const char* platform)
    {
        pose(platform);
        NativeExtensionController::init();
    }
    void save(const QString& address = url)
    {
        FilesSaveUtility::saveFileToForGallery(make<ImageBitmapData>("shown", 3, 2), address);
        // The saving is not over when the call returns; a few frames let it finish.
        frames(3);
    }
};
}

TEST_F(FilesSaveUtilityTest, anAndroidPhoneKeepsAPictureOnce)
{
    start("android");
    FilesSaveUtility::openGalleryIfFileExists(url);
    EXPECT_FALSE(sees("Photos"));
    save();
    save();
    // The second save finds the file and reports nothing.
    EXPECT_EQ(saves, 1);
    EXPECT_TRUE(FilesSaveUtility::getIsFileExists(url));
    // The name comes from the address, not from the picture, and ends in .png even for a .jpg.
    const QString name = Digest::md5(url) + ".png";
    EXPECT_TRUE(Files::read(Device::documentsFolder() + "/morvane/" + name));
    FilesSaveUtility::openGalleryIfFileExists(url);
    EXPECT_TRUE(sees(name)) << texts().join(", ").toStdString();
}

TEST_F(FilesSaveUtilityTest, aDesktopKeepsAPictureAmongItsUsersOwn)
{
    start("desktop");
    Device::facts().picturesFolder = Device::documentsFolder() + "/Pictures";
    save();
    EXPECT_EQ(saves, 1);
    EXPECT_TRUE(FilesSaveUtility::getIsFileExists(url));
    EXPECT_TRUE(Files::read(Device::documentsFolder() + "/Pictures/morvane/" + Digest::md5(url) + ".png"));
}

TEST_F(FilesSaveUtilityTest, anIphoneAsksBeforeItKeepsAPicture)
{
    start("ios");
    save();
    // The picture waits for the user's answer, so nothing may be reported yet.
    EXPECT_EQ(saves, 0);
    tap("Allow");
    frames(3);
    EXPECT_EQ(saves, 1);
    EXPECT_TRUE(FilesSaveUtility::getIsFileExists(url));

    // Only the answer to the last save counts.
    FilesSaveUtility::saveFileToForGallery(make<ImageBitmapData>("shown", 3, 2), "b");
    // This names the earlier picture while "b" is being saved, so it must not be counted; the
    // frames then bring the right answer.
    PhoneSide::current()->report("didSaveImageToGallery", Digest::md5(url) + ".png");
    EXPECT_EQ(saves, 1);
    frames(3);
    EXPECT_EQ(saves, 2);
}

TEST_F(FilesSaveUtilityTest, aRefusalKeepsNothing)
{
    start("ios");
    save();
    tap("Don't allow");
    // After a refusal a further save must not slip through either.
    save();
    EXPECT_EQ(saves, 0);
    EXPECT_EQ(FilesSaveUtility::currentIosImageAccessState(), E_IosImagesAccesState::denied);
    EXPECT_EQ(Gallery::files(true), QStringList());
}

TEST_F(FilesSaveUtilityTest, theLogGrowsUntilItIsCleared)
{
    start("android");
    // Clearing comes before writing: "one" removes "old" and is kept itself, then "two" is added
    // below it.
    for (const auto& [text, clear] : {std::pair {"old", false}, {"one", true}, {"two", false}})
        FilesSaveUtility::logToTextFileAndroid(text, clear);
    EXPECT_EQ(Files::read(Device::documentsFolder() + "/morvane/Log.txt"), "one\ntwo\n");
}

TEST(FilesSaveUtilityNameTest, theLastSlashCounts)
{
    // Both kinds of slash may be mixed, and a path without one is already the name.
    for (const char* path : {"a/b\\c.png", "a\\b/c.png", "c.png"})
        EXPECT_EQ(FilesSaveUtility::getFileName(path), "c.png") << path;
}
