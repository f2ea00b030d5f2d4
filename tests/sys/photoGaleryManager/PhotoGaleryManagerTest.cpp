/*
 * Picks pictures and films through the manager on simulated desktop, Android and iOS devices and
 * compares its reports with short texts. The fixture's constructor hangs listeners on the signals,
 * which turn each report or alert into an entry of the shared results list. A test calls start()
 * for a platform, asks for a pick, taps its way through the questions and calls result(), which
 * waits, joins the entries with '|' and empties the list. The last picture stays in picked for
 * tests that look at pixels.
 */
#include "sys/photoGaleryManager/PhotoGaleryManager.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "gui/lightbox/LightBox.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/PicturePicker.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhoneSide.h"
#include "support/StageTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"

#include <QFile>

namespace {
using Manager = PhotoGaleryManager;

const QString refused = "alert Please accept permission request|failed";
// Outside the fixture, because the + turns the listeners into plain function pointers, which
// cannot capture anything.
QStringList results;
std::shared_ptr<Pixels> picked;

// A picture becomes signal and size, as in "puzzle 3x2". A failure is trimmed, so that one without
// a text leaves no space at the end.
void note(const char* signal, const std::shared_ptr<ImageBitmapData>& picture, const QString& text)
{
    picked = picture ? Pixels::decode(picture->toPng()) : nullptr;
    results += picture ? QStringLiteral("%1%2x%3").arg(signal).arg(picture->width()).arg(picture->height())
                       : (signal + ("failed " + text)).trimmed();
}

class PhotoGaleryManagerTest : public StageTest {
protected:
    PhotoGaleryManagerTest()
    {
        results.clear();
        Files::write(Gallery::pathOf("a.png"), make<Pixels>(3, 2)->toPng());
        Files::write(Gallery::pathOf("broken.png"), "no picture");
        Files::write(Gallery::pathOf("film.mp4"), "film");
        Manager::S_GALLERY_IMAGE_LOADED.add(
            +[](bool success, const std::shared_ptr<ImageBitmapData>& picture, const QString& text) {
                EXPECT_EQ(success, picture != nullptr);
                note("", picture, text);
            });
        Manager::S_GALLERY_IMAGE_LOADED_PUZZLE.add(+[](bool, const std::shared_ptr<ImageBitmapData>& picture,
                                                        const QString& text) { note("puzzle ", picture, text); });
        // An empty localResource adds " lost", so an expected "video film.mp4" also proves that it
        // was filled.
        Manager::S_GALLERY_MEDIA_LOADED.add(+[](const std::shared_ptr<MediaFileData>& media) {
            results += media->type + ' ' + media->name() + (media->localResource.isEmpty() ? " lost" : "");
        });
        DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
            results += "alert " + std::dynamic_pointer_cast<DialogData>(data)->text;
        });
    }
    ~PhotoGaleryManagerTest() override
    {
        MobileGui::mte = nullptr;
        MobileGui::androidExtension = nullptr;
        Files::remove(Device::galleryFolder());
    }

    // Can run several times in one test. What the last platform left in the static members goes
    // first, and pose() comes before both init() calls, so that they find the new platform.
    void start(const QString& platform)
    {
        MobileGui::mte = nullptr;
        MobileGui::androidExtension = nullptr;
        DialogManager::hasOpenedDialog = false;
        pose(platform);
        NativeExtensionController::init();
        Manager::init();
    }

    // Three more frames after the first entry let a surplus one arrive too, which then shows
    // behind a '|'. Taking the entries out leaves the list empty for the next pick.
    QString result()
    {
        EXPECT_TRUE(untilTrue([] { return !results.isEmpty(); }));
        frames(3);
        return std::exchange(results, {}).join('|');
    }
};

// As a camera writes it that was held in that way.
QByteArray photo(char orientation)
{
    const auto picture = make<Pixels>(64, 32, false, 0xFFFFFFFF);
    picture->fill({0, 0, 32, 32}, 0xFFFF0000);
    QByteArray bytes = picture->toJpeg(95);
    // The length is given since the bytes contain zeros, at which a plain C string would end. The
    // underscore at index 29 only holds the place for the orientation.
    QByteArray tags("\xFF\xE1\x00\x22"
                    "Exif\0\0"
                    "MM\0*\0\0\0\x08\0\x01"
                    "\x01\x12\0\x03\0\0\0\x01\0_\0\0\0\0\0\0",
        36);
    tags[29] = orientation;
    return bytes.insert(2, tags);
}
}

TEST_F(PhotoGaleryManagerTest, everyPickEndsInAResult)
{
    struct Case {
        const char* platform;
        void (*take)(const Manager::Pick&);
        Manager::Pick pick;
        QStringList taps;
        QString expected;
    };
    // In these rows the desktop asks for no permission, Android for each pick and iOS only for the
    // camera, so the first tap differs. Cancelling gives a bare "failed", while a file that is no
    // picture adds a text.
    for (const Case& c : std::initializer_list<Case> {
             {"desktop", &Manager::takeImage, {}, {"a.png"}, "3x2"},
             {"desktop", &Manager::takeImage, {}, {"broken.png"}, "failed Select from gallery error"},
             {"desktop", &Manager::takeCamera, {}, {}, "failed Camera not supported"},
             {"android", &Manager::takeImage, {}, {"Allow", "a.png"}, "3x2"},
             {"android", &Manager::takeImage, {}, {"Allow", "Cancel"}, "failed"},
             {"android", &Manager::takeImage, {}, {"Don't allow"}, refused},
             {"android", &Manager::takeImage, {.includeVideo = true}, {"Allow", "a.png"}, "3x2"},
             {"android", &Manager::takeImage, {.includeVideo = true}, {"Allow", "film.mp4"}, "video film.mp4"},
             {"android", &Manager::takeImage, {.includeVideo = true}, {"Allow", "Cancel"}, "failed"},
             {"android", &Manager::takeCamera, {.includeVideo = true}, {"Allow", "film.mp4"}, "video film.mp4"},
             {"android", &Manager::takeCamera, {.includeVideo = true}, {"Don't allow"}, refused},
             // The camera has shown the photo already.
             {"ios", &Manager::takeCamera, {.showLightBox = true}, {"Allow", "a.png"}, "3x2"},
             {"ios", &Manager::takeCamera, {}, {"Don't allow"}, refused},
             {"ios", &Manager::takeImage, {}, {"a.png"}, "3x2"},
             {"ios", &Manager::takeImage, {}, {"broken.png"}, "failed Select from gallery error"},
             {"ios", &Manager::takeImage, {.target = Manager::PUZZLE}, {"a.png"}, "puzzle 3x2"},
             {"ios", &Manager::takeImage, {.target = Manager::PUZZLE}, {"Cancel"}, "puzzle failed"},
             // Its composer is open, and an alert would wait for its end.
             {"android", &Manager::takeImage, {.target = Manager::PUZZLE}, {"Don't allow"},
                 "puzzle failed Please accept permission request"},
         }) {
        start(c.platform);
        c.take(c.pick);
        for (const QString& text : c.taps)
            tap(text);
        EXPECT_EQ(result(), c.expected) << c.platform << ' ' << c.taps.join(", ").toStdString();
    }
}

TEST_F(PhotoGaleryManagerTest, whatIsPickedAfterALogoutIsNotTheNextUsers)
{
    start("android");
    Manager::takeImage({.chatUID = "c1"});
    tap("Allow");
    // Lets the picker open, so that the session ends while it waits for a choice.
    frames(3);
    SessionEnd::come();
    tap("a.png");
    seconds(1);
    EXPECT_TRUE(results.isEmpty());
    // No "Allow" this time, as the permission was given above. The abandoned pick must not block
    // this one.
    Manager::takeImage({});
    tap("a.png");
    EXPECT_EQ(result(), "3x2");
}

TEST_F(PhotoGaleryManagerTest, whatIsPickedKnowsItsChat)
{
    static QStringList chats;
    Manager::S_GALLERY_IMAGE_LOADED.add(
        +[](bool, const std::shared_ptr<ImageBitmapData>&, const QString&, const QString& chat) { chats += chat; });
    Manager::S_GALLERY_MEDIA_LOADED.add(+[](const std::shared_ptr<MediaFileData>& media, const QString& chat) {
        chats += media->path + media->localResource + chat;
    });
    start("ios");
    Manager::takeImage({.chatUID = "c1"});
    tap("a.png");
    result();
    Manager::takeImage({.includeVideo = true, .chatUID = "c2"});
    const char* video = R"({"video":"file:///v.mp4","pre_video":"file:///own.mp4","duration":2,"preview":"p.jpg"})";
    PhoneSide::current()->report("didPickVideo", video);
    PhoneSide::current()->report("didPickVideo", video); // not asked for, and no chat is open
    result();
    // The second report of the film still arrives, but without a chat, since the pick for c2 ended
    // with the first.
    EXPECT_EQ(chats, QStringList({"c1", "/v.mp4/own.mp4c2", "/v.mp4/own.mp4"}));
}

TEST_F(PhotoGaleryManagerTest, aPhotoStandsAsTheCameraWasHeld)
{
    // Tells where red and white must lie after the turn. With 6 the red left half comes to the
    // top: 64 x 32 becomes 32 x 64, red at (8, 8) and white at (8, 56). With 8 it comes to the
    // bottom.
    struct Case {
        char orientation;
        QSize size;
        QPoint red;
        QPoint white;
    };
    for (const Case& c : {Case {1, {64, 32}, {8, 8}, {56, 8}}, {2, {64, 32}, {8, 8}, {56, 8}},
             {3, {64, 32}, {56, 8}, {8, 8}}, {6, {32, 64}, {8, 8}, {8, 56}}, {8, {32, 64}, {8, 56}, {8, 8}}}) {
        Files::write(Gallery::pathOf("photo.jpg"), photo(c.orientation));
        for (const char* platform : {"desktop", "ios"}) {
            start(platform);
            Manager::takeImage({});
            tap("photo.jpg");
            result();
            ASSERT_TRUE(picked);
            EXPECT_EQ(picked->rect().size(), c.size) << platform << int(c.orientation);
            // Red has no blue and white has it in full, so the lowest byte tells them apart. The
            // points lie 24 pixels from the border of the colours, away from the blur of the JPEG.
            EXPECT_EQ(picked->pixel(c.red.x(), c.red.y()) & 0xFF, 0u) << platform << int(c.orientation);
            EXPECT_EQ(picked->pixel(c.white.x(), c.white.y()) & 0xFF, 0xFFu) << platform << int(c.orientation);
        }
    }
}

TEST_F(PhotoGaleryManagerTest, aPhotoTooLargeForMemoryComesSmaller)
{
    // Only the head says that it is so large.
    QByteArray bytes = make<Pixels>(64, 32)->toJpeg(50);
    // Height and width follow five bytes after the start of the FF C0 marker, two bytes each.
    // 0x1770 is 6000 and 0x1f40 is 8000, so the 4000x3000 below is half of each side.
    bytes.replace(bytes.indexOf("\xFF\xC0") + 5, 4, QByteArray::fromHex("17701f40")); // 6000 x 8000
    Files::write(Gallery::pathOf("photo.jpg"), bytes);
    start("desktop");
    Manager::takeImage({});
    tap("photo.jpg");
    EXPECT_EQ(result(), "4000x3000");
}

TEST_F(PhotoGaleryManagerTest, theUserLooksAtThePictureFirst)
{
    start("ios");
    const auto layer = make<Sprite>();
    stage().addChild(layer);
    LightBox::setStage(&stage(), layer);
    for (const auto& [answer, expected] : {std::pair {"Ok", "3x2"}, {"Cancel", "failed"}, {"", "failed"}}) {
        Manager::takeImage({.showLightBox = true});
        tap("a.png");
        ASSERT_TRUE(until("Cancel"));
        seconds(1);
        EXPECT_EQ(results, QStringList());
        Manager::takeCamera({}); // comes too soon
        // It has the target of the running pick, whose result will reach the same listeners, so it
        // reports nothing itself.
        EXPECT_EQ(results, QStringList());
        // Hears nothing of the running pick, and must not wait for ever.
        Manager::takeImage({.target = Manager::PUZZLE});
        // The failure is there at once, without a frame in between. Taking it out lets result()
        // below see the first pick alone.
        EXPECT_EQ(std::exchange(results, {}), QStringList {"puzzle failed"});
        if (*answer)
            tap(answer);
        else
            LightBox::close(); // as the back key does
        EXPECT_EQ(result(), expected) << answer;
        seconds(1);
        EXPECT_EQ(results, QStringList()) << answer;
    }
}

TEST_F(PhotoGaleryManagerTest, aHugeFileIsNotRead)
{
    // With 26,000,000 bytes the file is still tried as a picture and fails with a text. One byte
    // more fails without it, which shows that the size alone decided.
    for (const auto& [size, expected] :
        {std::pair {26'000'000, "failed Select from gallery error"}, {26'000'001, "failed"}}) {
        QFile::resize(Gallery::pathOf("broken.png"), size);
        start("android");
        Manager::takeImage({});
        tap("Allow");
        tap("broken.png");
        EXPECT_EQ(result(), expected);
    }
}

TEST_F(PhotoGaleryManagerTest, aPhoneThatFailsIsReported)
{
    start("android");
    // Builds a phone whose functions answer at once: with an empty problem it has the permission
    // and fails to pick, otherwise it refuses with that problem. The inner lambdas copy the
    // problem, as they outlive this call.
    const auto broken = [](const QString& problem) {
        return PicturePicker::Phone {.isSupported = [](auto) { return true; },
            .isAllowed = [problem](auto) { return problem.isEmpty(); },
            .askPermission = [problem](auto, const auto& answer) { answer(problem); },
            .pick = [](auto, const auto& answer) { answer({.failed = true}); }};
    };
    PicturePicker::provide(broken({}));
    Manager::takeCamera({});
    Manager::takeImage({});
    EXPECT_EQ(result(), "failed Camera error|failed Select from gallery error");
    PicturePicker::provide(broken("no question possible"));
    Manager::takeImage({});
    // Here the question itself went wrong, so there is neither an alert nor a text, unlike a
    // refusal by the user.
    EXPECT_EQ(result(), "failed");

    // The phone says that there is something, and gives nothing.
    for (const char* code : {"imagePicker", "mediaPicker"}) {
        Manager::takeImage({.includeVideo = true});
        PhoneSide::current()->report(code, "didPick");
        EXPECT_EQ(result(), "failed Select from gallery error") << code;
    }
    start("ios");
    Manager::takeImage({});
    // The iOS gallery asks nothing beforehand, so a missing permission comes as a report of the
    // pick and must end like a refusal.
    PhoneSide::current()->report("imagePicker", "permissionMissed");
    EXPECT_EQ(result(), refused);
}
