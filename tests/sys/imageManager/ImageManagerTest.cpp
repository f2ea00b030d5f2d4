/*
 * Runs the picture loader against a small server and a real store directory. A picture comes from
 * memory, from the disk or from the server, and each view gets it as a use that keeps it in memory
 * until it is released. The address may end in a key, and then the file stays enciphered on the
 * disk. The tests move the clock by hand to reach the later attempts, then count answers, requests
 * and files. Order matters throughout: a picture has to be released and saved before a test can
 * see the disk being read.
 */
#include "sys/imageManager/ImageManager.h"

#include "platform/Clock.h"
#include "platform/Files.h"
#include "support/StageTest.h"
#include "support/peakMemory.h"
#include "sys/auth/SessionEnd.h"
#include "sys/crypter/ImageCrypter.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/imageManager/ImageSaver.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/imageManager/PictureServer.h"
#include "sys/store/Store.h"
#include "utils/Digest.h"

#include <QDateTime>
#include <QDir>

namespace {
// The mark in front separates the key from the address. Requests and file names go by the address
// alone, while listeners are told the address with its key.
const QString secret = QStringLiteral("[~~!!!~~]chat key");

// Shows one picture, as rows do.
class View : public Object {
public:
    void show(const QString& url, bool localOnly = false)
    {
        accepted = ImageManager::loadImage(url, bind<&View::onPicture>(this), true, localOnly);
    }
    // As who knows the picture from its message.
    void await(const QString& url, QSize size = {})
    {
        // An empty size means that the message does not say how large the picture is.
        ImageManager::awaitImage(url, size, bind<&View::onPicture>(this));
    }
    bool isWaiting(const QString& from) { return ImageManager::isWaiting(from, bind<&View::onPicture>(this)); }
    void cancel(const QString& url) { ImageManager::cancelLoad(url, bind<&View::onPicture>(this)); }

    // Holds the picture in memory. Tests release it when the next view shall read from the disk.
    ImageUse picture {};
    // Counts failures as well as successes.
    int answers = 0;
    bool success = false;
    bool accepted = false;
    QString url {};
    quint64 tick = 0;

private:
    void onPicture(const QString& from, ImageUse& use, bool isGood)
    {
        ++answers;
        success = isGood;
        url = from;
        tick = Clock::tick();
        // Without taking the use over, the view would hold nothing once the loader lets go, and
        // the picture could be freed.
        picture = std::move(use);
    }
};

QByteArray png(int width, int height, Argb colour = 0xFF336699) { return Pixels(width, height, true, colour).toPng(); }

QByteArray enciphered(const QByteArray& picture, const QString& key)
{
    // The byte 1 marks an enciphered file. Each further byte is the sum with a key unit, modulo
    // 256, and the key repeats: the first byte of a PNG, 0x89, plus "c", 0x63, gives 0xEC. The
    // flag at the end is not enciphered.
    QByteArray file(1, 1);
    for (qsizetype i = 0; i < picture.size(); ++i)
        file += char(picture[i] + key[i % key.size()].unicode());
    return file + ImageCrypterOld::getJpegXORFlag();
}
}

class ImageManagerTest : public StageTest {
protected:
    ImageManagerTest()
    {
        ImageManager::init();
        server.files["a"] = png(30, 20);
    }
    // The pictures in memory are shared by the whole process, so one test's pictures would
    // otherwise answer the next test's requests.
    ~ImageManagerTest() override { ImageManager::disposeNowAllImages(); }

    // Clear pictures are kept under this name, enciphered ones with "~" in front of it.
    static QString diskName(const QString& url) { return Digest::md5(url) + ".bmd"; }
    static bool isOnDisk(const QString& file) { return QFile::exists(Store::storeDirectory() + '/' + file); }

    bool waitFor(const View& view, int answers = 1)
    {
        // The number has to match exactly, so one answer too many fails as well.
        const bool came = untilTrue([&] { return view.answers == answers; });
        frames(); // the loader lets go of the picture
        return came;
    }
    bool waitForDisk(const QString& url)
    {
        // Also true when no save has begun, so it only means something after the picture has come.
        return untilTrue([&] { return !ImageSaver::isInSaveProcess(url); });
    }
    // Nothing more comes, however long one waits.
    void settle()
    {
        // The condition never holds, so the whole time passes.
        untilTrue([] { return false; }, 0.2);
    }

    PictureServer server {};
    std::shared_ptr<View> one = make<View>();
    std::shared_ptr<View> two = make<View>();
};

TEST_F(ImageManagerTest, whoWaitsForTheSamePictureSharesOneDownload)
{
    one->show(server.url("a"));
    one->show(server.url("a"));
    two->show(server.url("a"));
    ASSERT_TRUE(waitFor(*two));
    EXPECT_EQ(one->answers, 1);
    // Listeners are answered one in each frame, in the order they came, so many rows don't draw at
    // once.
    EXPECT_EQ(two->tick, one->tick + 1);
    EXPECT_EQ(server.requests.size(), 1);
    frames(2);

    const auto bitmap = one->picture.bitmap();
    EXPECT_EQ(bitmap, two->picture.bitmap());
    EXPECT_EQ(bitmap->rect(), QRect(0, 0, 30, 20));
    EXPECT_EQ(bitmap->pixel(5, 5), 0xFF336699);
    // One use for each view. The loader has given back its own by now, which is what the frames
    // before are for.
    EXPECT_EQ(bitmap->useCount(), 2);

    const auto late = make<View>();
    late->show(server.url("a"));
    EXPECT_EQ(late->answers, 1) << "a picture in memory answers within the call";
    EXPECT_EQ(bitmap->useCount(), 3);
}

TEST_F(ImageManagerTest, theLastHolderFreesThePictureAndTheDiskKeepsIt)
{
    const QString url = server.url("a?id=1");
    server.files["a"] = png(30, 20, 0x80FF0000);
    one->show(url);
    ASSERT_TRUE(waitFor(*one));
    // The address has a query already, so the addition starts with "&".
    EXPECT_TRUE(server.requests[0].startsWith("a?id=1&rand="));
    // The writer holds the picture until it is on the disk. Without this wait the release below
    // would not free it.
    ASSERT_TRUE(waitForDisk(url));
    one->picture.release();
    EXPECT_EQ(ImageManager::getImageFromCache(url), nullptr);

    // With localOnly the server is not asked, so this answer can only come from the disk.
    two->show(url, true);
    EXPECT_TRUE(two->accepted);
    ASSERT_TRUE(waitFor(*two));
    EXPECT_EQ(server.requests.size(), 1);
    EXPECT_EQ(two->picture.bitmap()->pixel(29, 19), 0x80FF0000);
}

TEST_F(ImageManagerTest, whatIsLookedAtStaysLongerOnTheDisk)
{
    const QString url = server.url("a");
    one->show(url);
    ASSERT_TRUE(waitFor(*one) && waitForDisk(url));
    // While the picture is in memory the next view would not touch the disk, and the file would
    // keep its old time.
    one->picture.release();
    QFile record(Store::storeDirectory() + '/' + diskName(url));
    const QDateTime lastYear = QDateTime::currentDateTime().addDays(-365);
    ASSERT_TRUE(record.open(QIODevice::ReadWrite));
    ASSERT_TRUE(record.setFileTime(lastYear, QFileDevice::FileModificationTime));
    record.close();

    two->show(url);
    ASSERT_TRUE(waitFor(*two));
    // Reading the record sets its time anew. 300 days leave room for any rounding by the file
    // system.
    EXPECT_TRUE(untilTrue([&] { return QFileInfo(record).lastModified() > lastYear.addDays(300); }));
}

TEST_F(ImageManagerTest, onlyTheViewerHasPicturesThatAreLargerThanTheirRecords)
{
    server.files["face"] = png(3000, 1500);
    // The same enciphered picture is asked for in two ways, so only the way of asking can explain
    // the two sizes.
    server.files["preview"] = server.files["photo"] = enciphered(png(3000, 1500), "chat key");
    const auto viewer = make<View>();
    one->show(server.url("face"));
    two->show(server.url("preview") + secret);
    viewer->await(server.url("photo") + secret);
    ASSERT_TRUE(waitFor(*one) && waitFor(*two) && waitFor(*viewer));
    // show() limits the longer side to 2000 and keeps the proportions: 3000 x 1500 becomes 2000 x
    // 1000. await() gives the full size.
    EXPECT_EQ(one->picture.bitmap()->rect().size(), QSize(2000, 1000));
    EXPECT_EQ(two->picture.bitmap()->rect().size(), QSize(2000, 1000));
    EXPECT_EQ(viewer->picture.bitmap()->rect().size(), QSize(3000, 1500));
}

// Enciphered files stay on the disk, however many there are.
TEST_F(ImageManagerTest, anAddressOfOtherPeopleCanNotEndInAKey)
{
    server.files["face"] = enciphered(png(30, 20), "chat key");
    Settings::set("URL_IMAGE", "https://pictures.example/");
    Settings::set("URL_PHP_CORE_SERVER", server.url("proxy"));
    // The proxy has the enciphered picture too, so a request that goes there finds something the
    // key would fit.
    server.files["proxy"] = server.files["face"];
    one->show("http://stranger.example/face" + secret);
    ASSERT_TRUE(waitFor(*one));
    EXPECT_FALSE(one->success);
    EXPECT_FALSE(isOnDisk('~' + diskName("http://stranger.example/face")));
}

TEST_F(ImageManagerTest, aLongTextInPlaceOfAPictureIsNotRead)
{
    // Three million small objects in 27 million bytes. Building them in memory would show in the
    // peak.
    server.files["long"] = "{\"a\":[" + QByteArray("{\"a\":{}},").repeated(3'000'000) + "0]}";
    one->show(server.url("long"));
    ASSERT_TRUE(waitFor(*one));
    EXPECT_FALSE(one->success);
    EXPECT_LT(peakMemory(), 500);
}

TEST_F(ImageManagerTest, aDamagedFileIsLoadedAnew)
{
    const QString path = Store::storeDirectory() + '/' + diskName(server.url("a"));
    // The third file agrees with itself: its header says 2001 x 10 and the bytes for that follow.
    // It is refused all the same, as records are at most 2000 wide.
    const QByteArray damaged[]
        = {{}, "short", QByteArray::fromHex("000007D10000000A") + QByteArray(4 * 2001 * 10, 'x')};
    int requests = 0;
    for (const QByteArray& file : damaged) {
        Files::write(path, file);
        const auto view = make<View>();
        view->show(server.url("a"));
        ASSERT_TRUE(waitFor(*view));
        EXPECT_TRUE(view->success);
        EXPECT_EQ(server.requests.size(), ++requests);
        // The next round must find neither the picture in memory nor a writer that could replace
        // the next damaged file.
        view->picture.release();
        ASSERT_TRUE(waitForDisk(server.url("a")));
    }
}

TEST_F(ImageManagerTest, whatDoesNotComeIsAFailure)
{
    // The server's picture for errors is known by its size.
    server.files["error"] = png(24, 24).leftJustified(330, '\0');
    server.files["small"] = png(24, 24).leftJustified(331, '\0');
    server.files["text"] = "{\"status\":{\"error\":true}}";
    server.files["svg"] = "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>";
    // A good picture just outside the store directory, so the file address below could succeed if
    // it were followed.
    Files::write(Store::storeDirectory() + "/../private.png", png(9, 9));
    const std::pair<QString, bool> cases[] = {
        {server.url("small"), true},
        {server.url("error"), false},
        {server.url("text"), false},
        {server.url("svg"), false},
        {server.url("missing"), false},
        {"file://" + Store::storeDirectory() + "/../private.png", false},
        {"data:image/png;base64," + png(9, 9).toBase64(), false},
    };
    for (const auto& [url, isGood] : cases) {
        const auto view = make<View>();
        view->show(url);
        ASSERT_TRUE(waitFor(*view)) << url.toStdString();
        EXPECT_EQ(view->success, isGood) << url.toStdString();
        EXPECT_EQ(bool(view->picture), isGood) << url.toStdString();
    }

    one->show("");
    // An empty address fails within the call.
    EXPECT_EQ(one->answers, 1);
    EXPECT_FALSE(one->accepted);
    two->show(server.url("nowhere"), true);
    settle();
    // Nothing is stored and the server may not be asked, so the view learns this from the result
    // of the call and gets no answer later.
    EXPECT_FALSE(two->accepted);
    EXPECT_EQ(two->answers, 0);
}

TEST_F(ImageManagerTest, anEncipheredPictureLiesEncipheredOnTheDisk)
{
    const QString url = server.url("secret");
    server.files["secret"] = enciphered(png(30, 20), "chat key");
    QStringList deciphered;
    ImageManager::S_DECRYPT_START.add(bound(one.get(), [&](const QString& from) { deciphered += from; }));

    one->show(url + secret);
    ASSERT_TRUE(waitFor(*one));
    EXPECT_EQ(one->url, url + secret);
    EXPECT_TRUE(one->picture.bitmap()->decrypted());
    ASSERT_TRUE(waitForDisk(url + secret));
    // The disk has the very bytes the server sent, so reading them again needs the key. The two
    // checks below make sure that no clear record lies beside them.
    EXPECT_EQ(Files::read(Store::storeDirectory() + "/~" + diskName(url)), server.files["secret"]);
    EXPECT_FALSE(isOnDisk(diskName(url)));
    EXPECT_FALSE(isOnDisk('!' + diskName(url)));

    // Frees the deciphered picture, so the next views have to go to the disk.
    one->picture.release();
    const auto keyless = make<View>();
    keyless->show(url);
    ASSERT_TRUE(waitFor(*keyless));
    // The stored file is enciphered and this address has no key, so it can't be shown. Its mere
    // presence must not count as success.
    EXPECT_FALSE(keyless->success);

    two->show(url + secret);
    ASSERT_TRUE(waitFor(*two));
    EXPECT_EQ(two->picture.bitmap()->pixel(5, 5), 0xFF336699);
    EXPECT_EQ(server.requests.size(), 1);
    // Once for the file from the server and once for the one from the disk. The view without a key
    // starts no deciphering.
    EXPECT_EQ(deciphered, QStringList({url + secret, url + secret}));
}

TEST_F(ImageManagerTest, aLatePictureStillComes)
{
    // A page instead of a picture may mean that the file is not there yet, so the loader tries
    // again later. A missing file is final.
    server.files["late"] = "<html>Welcome to our hotel</html>";
    const QString url = server.url("late");
    one->show(url);
    two->show(server.url("missing"));
    ASSERT_TRUE(waitFor(*one));
    ASSERT_TRUE(waitFor(*two));
    EXPECT_FALSE(one->success);

    seconds(3.1);
    // The first attempts made two requests, and after three seconds only the page is asked for
    // again, which makes three.
    ASSERT_TRUE(untilTrue([&] { return server.requests.size() == 3 && ImageManager::imageLoadersCount() == 0; }));
    frames(3);
    EXPECT_EQ(one->answers, 1) << "one failure is told once";
    server.files["late"] = png(30, 20);
    // The picture is there now, so a further request for it would show as a second answer.
    server.files["missing"] = png(30, 20);
    seconds(10.1);
    ASSERT_TRUE(waitFor(*one, 2));
    EXPECT_TRUE(one->picture);
    seconds(60);
    settle();
    EXPECT_EQ(two->answers, 1) << "what the server refuses is not asked for again";
    EXPECT_EQ(server.requests.size(), 4);
}

TEST_F(ImageManagerTest, whatWasCutOffStillComes)
{
    const QByteArray open = png(30, 20);
    const QByteArray sealed = enciphered(open, "chat key");
    const QByteArray photo = Pixels(30, 20, false, 0xFF336699).toJpeg(80);
    // The segment claims 65535 bytes, more than follow, so the whole photo lies inside it. A
    // reader that searches for the next start of a picture would wrongly show that inner one.
    const QByteArray photoInPhoto = photo.first(2) + QByteArray::fromHex("FFE1FFFF") + photo;
    for (const auto& [name, key, cut, whole] : {std::tuple {"open", QString(), open.chopped(20), open},
             std::tuple {"sealed", secret, sealed.chopped(20), sealed},
             std::tuple {"photo", QString(), photoInPhoto, photo}}) {
        const auto view = make<View>();
        server.files[name] = cut;
        view->show(server.url(name) + key);
        ASSERT_TRUE(waitFor(*view)) << name;
        EXPECT_FALSE(view->success) << name;
        server.files[name] = whole;
        seconds(10.1);
        ASSERT_TRUE(waitFor(*view, 2)) << name;
        EXPECT_TRUE(view->success) << name;
    }
}

TEST_F(ImageManagerTest, whatIsNoPictureIsNotAskedForAgain)
{
    server.files["late"] = "<html>Welcome to our hotel</html>";
    server.files["unknown"] = QByteArray::fromHex("524946461000000057454250"); // another kind of picture
    // The key fits, but what comes out is no picture, so another attempt would bring the same.
    server.files["sealed"] = enciphered("Not a picture", "chat key");
    for (const QString& url : {server.url("unknown"), server.url("sealed") + secret}) {
        const auto view = make<View>();
        view->await(url);
        ASSERT_TRUE(waitFor(*view));
        // A final failure ends the waiting, so a view can stop showing that something is on its
        // way.
        EXPECT_FALSE(view->isWaiting(url)) << url.toStdString();
    }

    // Who was told that it is late hears of the end.
    const QString late = server.url("late");
    one->await(late);
    ASSERT_TRUE(waitFor(*one));
    EXPECT_TRUE(one->isWaiting(late));
    server.files["late"] = server.files["unknown"];
    seconds(10.1);
    // The second answer is a failure again, and this time final: the file is now of a kind that
    // can't be read.
    ASSERT_TRUE(waitFor(*one, 2));
    EXPECT_FALSE(one->success || one->isWaiting(late));
    const auto requests = server.requests.size();
    seconds(60);
    settle();
    EXPECT_EQ(server.requests.size(), requests);
}

TEST_F(ImageManagerTest, whatCanNotBeReadIsNotFetchedForEver)
{
    server.files["cut"] = png(30, 20).chopped(20);
    server.files["unknown"] = QByteArray::fromHex("524946461000000057454250");
    one->show(server.url("cut"));
    ASSERT_TRUE(waitFor(*one));
    // Nearly twenty minutes in steps. settle() gives a request of each step real time to be
    // answered before the clock moves on.
    for (int i = 0; i < 9; ++i) {
        seconds(130);
        settle();
    }
    // The first request and two more attempts, then the loader gives up on the cut file.
    EXPECT_EQ(server.requests.size(), 3);

    // Each time its row comes into view.
    for (int i = 0; i < 3; ++i) {
        const auto row = make<View>();
        row->show(server.url("unknown"));
        ASSERT_TRUE(waitFor(*row));
        EXPECT_FALSE(row->success);
    }
    // The three rows cost one request together, since the failure is remembered: 3 + 1 = 4.
    EXPECT_EQ(server.requests.size(), 4);
}

TEST_F(ImageManagerTest, whoHasGoneOrSignedOutAsksNoMore)
{
    server.files["late"] = "nonsense";
    one->show(server.url("late"));
    two->show(server.url("late?2"));
    ASSERT_TRUE(waitFor(*one));
    ASSERT_TRUE(waitFor(*two));
    // The first view leaves by cancelling and the second by the end of the session. Either has to
    // stop the later attempts, so the two requests made so far stay the only ones.
    one->cancel(server.url("late"));
    SessionEnd::come();
    seconds(30);
    settle();
    EXPECT_EQ(server.requests.size(), 2);
}

TEST_F(ImageManagerTest, aPreviewIsNotTakenForThePicture)
{
    const QString url = server.url("whole");
    const QSize size(1100, 800);
    // 316 x 230 has nearly the proportions of 1100 x 800 at less than a third of the size, which
    // marks it as a preview of the picture awaited.
    server.files["whole"] = enciphered(png(316, 230), "chat key"); // the rest is still on its way to the server
    one->await(url + secret, size);
    ASSERT_TRUE(waitFor(*one));
    // The preview is handed over to be shown, but as a failure, since the picture itself is still
    // to come.
    EXPECT_FALSE(one->success);
    EXPECT_EQ(one->picture.bitmap()->rect().size(), QSize(316, 230));
    settle();
    // Kept in memory or on the disk, the preview would answer later requests in place of the
    // picture.
    EXPECT_EQ(ImageManager::getImageFromCache(url), nullptr);
    EXPECT_FALSE(isOnDisk('~' + diskName(url)));

    server.files["whole"] = enciphered(png(1100, 800), "chat key");
    // A preview that lies on the disk already must neither be taken as the answer nor survive the
    // save.
    Files::write(Store::storeDirectory() + "/~" + diskName(url), enciphered(png(316, 230), "chat key"));
    seconds(3.1);
    ASSERT_TRUE(waitFor(*one, 2));
    EXPECT_TRUE(one->success);
    EXPECT_EQ(one->picture.bitmap()->rect().size(), size) << "also where an earlier one has kept the preview";
    ASSERT_TRUE(waitForDisk(url + secret));
    EXPECT_EQ(Files::read(Store::storeDirectory() + "/~" + diskName(url)), server.files["whole"]);
}

TEST_F(ImageManagerTest, anyOtherSizeIsThePicture)
{
    // Half the awaited size in the same proportions is still the picture and not a preview. The
    // small one has just the awaited size, and for the last one no size is known.
    server.files["half"] = png(550, 400);
    server.files["small"] = png(230, 230);
    for (const auto& [name, size] :
        {std::pair {"half", QSize(1100, 800)}, {"small", QSize(230, 230)}, {"a", QSize()}}) {
        const auto view = make<View>();
        view->await(server.url(name), size);
        ASSERT_TRUE(waitFor(*view)) << name;
        EXPECT_TRUE(view->success) << name;
    }
}

TEST_F(ImageManagerTest, whoCancelsIsNotAnswered)
{
    one->show(server.url("a") + secret);
    two->show(server.url("b"));
    const auto patient = make<View>();
    patient->show(server.url("b"));
    auto gone = make<View>();
    gone->show(server.url("c"));

    one->cancel(server.url("a") + secret);
    two->cancel(server.url("b"));
    // A view may go without cancelling. The loader must not call it afterwards.
    gone.reset();
    // Three addresses were asked for and one load is dropped at once. The one for "b" has to stay,
    // as the patient view still waits for it.
    EXPECT_EQ(ImageManager::imageLoadersCount(), 2);
    ASSERT_TRUE(waitFor(*patient));
    settle();
    EXPECT_EQ(one->answers + two->answers, 0);
    EXPECT_EQ(ImageManager::imageLoadersCount(), 0);
}

TEST_F(ImageManagerTest, whatIsCancelledWhileItIsDecipheredHarmsNobody)
{
    server.files["secret"] = enciphered(png(30, 20), "chat key");
    const QString url = server.url("secret") + secret;
    // Cancels from within the loader's own signal, so the loader is taken away while it is in the
    // middle of its work.
    ImageManager::S_DECRYPT_START.add(bound(two.get(), [&] { one->cancel(url); }));
    one->show(url);
    ASSERT_TRUE(untilTrue([] { return ImageManager::imageLoadersCount() == 0; }));
    settle();
    EXPECT_EQ(one->answers, 0);
}

TEST_F(ImageManagerTest, unloadingGivesBackAUseOrStopsTheLoad)
{
    one->show(server.url("b"));
    // Nobody has the picture yet, so unloading stops the load and the view gets no answer.
    ImageManager::unloadImage(server.url("b"));
    settle();
    EXPECT_EQ(one->answers, 0);

    one->show(server.url("a"));
    ASSERT_TRUE(waitFor(*one));
    const auto bitmap = one->picture.bitmap();
    // The use that unloadImage() gives back. Without it the view's own use would be taken.
    bitmap->incUseCount();
    // The name with "fromStore." in front has to find the same picture.
    ImageManager::unloadImage("fromStore." + server.url("a"));
    EXPECT_TRUE(one->picture);
    one->picture.release();
    // The writer may still hold the picture, so it can leave the memory some frames after the
    // release.
    EXPECT_TRUE(untilTrue([&] { return !ImageManager::getImageFromCache(server.url("a")); })) << "once it is saved";
}

TEST_F(ImageManagerTest, stickersGoTogetherButStayWithTheirHolder)
{
    for (const char* key : {"sticker_1", "sticker_2"})
        ImageManager::cacheSticker(key, make<ImageBitmapData>(key, 10, 10));
    ImageUse use(ImageManager::getImageFromCache("sticker_1"));
    // Counted by hand for the holder; release() gives it back at the end.
    use.bitmap()->incUseCount();
    ImageManager::disposeCurrentStickers();
    // The second call finds no stickers of its own and must not take the holder's use.
    ImageManager::disposeCurrentStickers();
    EXPECT_TRUE(use);
    EXPECT_EQ(ImageManager::getImageFromCache("sticker_2"), nullptr);
    use.release();
    EXPECT_EQ(ImageManager::getImageFromCache("sticker_1"), nullptr);
}

TEST_F(ImageManagerTest, theEndOfASessionLeavesNothingBehind)
{
    one->show(server.url("a"));
    const auto avatar = make<View>();
    avatar->show(LocalAvatars::SECRET);
    ASSERT_TRUE(waitFor(*one));
    ASSERT_TRUE(waitFor(*avatar));
    ASSERT_TRUE(waitForDisk(server.url("a"))); // only then it can be freed
    // Still loading when the session ends. The view is answered, but the picture must not reach
    // the disk.
    two->show(server.url("a?2"));

    bool cleared = false;
    SessionEnd::come();
    // Wiping goes on after the call returns, so the late view asks while the directory is being
    // emptied.
    Store::clearAll([&] { cleared = true; });
    const auto late = make<View>(); // lists stay on the screen until all is wiped
    late->show(server.url("a?4"));
    // The end of the session takes the picture from a view that still holds it. The local avatar
    // belongs to no session and stays.
    EXPECT_FALSE(one->picture);
    EXPECT_TRUE(avatar->picture);
    ASSERT_TRUE(untilTrue([&] { return cleared; }));
    ASSERT_TRUE(waitFor(*two));
    EXPECT_TRUE(two->success);
    ASSERT_TRUE(waitFor(*late));
    settle();
    // Both pictures that came during the wipe were shown and not saved, or they would lie here for
    // the next user.
    EXPECT_EQ(QDir(Store::storeDirectory()).entryList(QDir::Files), QStringList());

    // The next session saves again.
    const auto next = make<View>();
    next->show(server.url("a?3"));
    // Saving was only held back for the wipe and has to work again afterwards.
    EXPECT_TRUE(untilTrue([&] { return isOnDisk(diskName(server.url("a?3"))); }));
}
