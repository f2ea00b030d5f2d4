/*
 * Drives the full-screen picture viewer against a local picture server and judges it by pixels,
 * visible texts, requests and cached pictures. Pictures are announced with LightBox::add and
 * opened with show(); taps and drags then page, save or close. The viewer works through static
 * calls, so the fixture first gives it a stage and a layer and gets the connection up. Signals and
 * callbacks write words into one string, which shows their order. Opening, closing and loading
 * take time, so most checks poll or let seconds pass.
 */
#include "gui/lightbox/LightBox.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/ScreenAction.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/contentProvider/IContentProvider.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/PictureServer.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/overlays/Overlays.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"
#include "vo/ChatVO.h"

#include <QImage>

namespace {
constexpr Argb black = 0xFF000000;
constexpr Argb grey = 0xFF93A2AE;
constexpr Argb red = 0xFFFF0000;
constexpr Argb green = 0xFF00FF00;
constexpr Argb blue = 0xFF0000FF;

// Shared by the plain functions below, which have no object to write to. It outlives a test, so
// the fixture clears it.
QString heard;
void onOpened() { heard += "opened "; }
void onClosed() { heard += "closed "; }
void onOk() { heard += "ok "; }
void onCancel() { heard += "cancel "; }

class ListedPicture : public IImageData {
public:
    explicit ListedPicture(const QString& url)
        : m_url(url)
    {
    }
    QString getURL() const override { return m_url; }
    QString getDescription() const override { return {}; }

private:
    QString m_url;
};

// Collects the addresses handed to the opener in place of a browser; one too many would show up at
// the end.
QString opened;
bool openAddress(const QString& url)
{
    opened += url;
    return true;
}

// Writes itself down; once disposed it has forgotten its name.
class Named : public ScreenAction {
public:
    explicit Named(const QString& name)
        : m_name(name)
    {
        setIconClass(IconId::DeleteIcon);
    }
    void execute() override { heard += m_name + ' '; }
    void dispose() override { m_name = "nobody"; }

private:
    QString m_name;
};

// Answers when the test says so.
class List : public IContentProvider {
public:
    void setData(const std::shared_ptr<Object>&) override {}
    Signal<>& S_COMPLETE() override { return m_complete; }
    Signal<>& S_ERROR() override { return m_error; }
    Images getResult() const override { return result; }
    void dispose() override { isDisposed = true; }
    // Does nothing, so a result arrives only when the test fills in result and invokes S_COMPLETE
    // itself.
    void execute() override {}

    Images result {};
    bool isDisposed = false;

private:
    Signal<> m_complete {"complete"};
    Signal<> m_error {"error"};
};

class LightBoxTest : public StageTest {
protected:
    LightBoxTest()
    {
        pose("android", 420, {1080, 1920});
        // The answer the network check needs to report a connection. It has to be in place, with
        // its address in the settings, before NetworkManager::init().
        server.files["api"] = R"({"status":{"error":false},"data":1})";
        Settings::set("URL_PHP_CORE_SERVER", server.url("api"));
        bool isOnline = false;
        NetworkManager::S_CONNECTION_CHANGED.add(bound(&stage(), [&] { isOnline = true; }));
        NetworkManager::init();
        untilTrue([&] { return isOnline; });
        // The listener refers to the local isOnline, which ends with this constructor, so it must
        // not stay on the static signal.
        NetworkManager::S_CONNECTION_CHANGED.removeAll();
        for (const auto& [name, colour] : {std::pair {"red", red}, {"green", green}, {"blue", blue}})
            server.files[name] = Pixels(200, 100, true, colour).toPng();
        layer = make<Sprite>();
        stage().addChild(layer);
        LightBox::setStage(&stage(), layer);
        LightBox::S_LIGHTBOX_OPENED.add(&onOpened);
        LightBox::S_LIGHTBOX_CLOSED.add(&onClosed);
        // Emptied last, so that a test sees only its own words.
        heard.clear();
    }
    // Cached pictures would otherwise answer in the next test, and its counts of requests would be
    // wrong.
    ~LightBoxTest() override { ImageManager::disposeNowAllImages(); }

    // Adds the names in the order in which they are to be paged, then shows the one called first,
    // which may stand anywhere among them.
    void open(const QStringList& names, const QString& first, const QString& title = "Holidays", bool turns = false)
    {
        for (const QString& name : names)
            LightBox::add({.url = server.url(name)});
        LightBox::show(server.url(first), title, turns);
    }
    // As a row of the chat shows it.
    ImageUse load(const QString& name)
    {
        ImageUse picture;
        // The listener is bound to the row, which has to live until the picture has come; both
        // stay in scope during the wait.
        const auto row = make<Sprite>();
        // Moving the use out keeps the picture in the cache for as long as the caller holds the
        // returned value.
        ImageManager::loadImage(
            server.url(name), bound(row.get(), [&](const QString&, ImageUse& use, bool) { picture = std::move(use); }));
        EXPECT_TRUE(untilTrue([&] { return bool(picture); }));
        return picture;
    }
    // One pixel is enough, as the test pictures are of one colour. The default point is the middle
    // of the 1080 x 1920 stage.
    bool shows(Argb colour, QPoint point = {540, 960})
    {
        return untilTrue([&] { return stage().image().pixel(point) == colour; }, 5);
    }
    int requestsOf(const QString& name)
    {
        // The query is cut off before comparing, so that "red?a=1" also counts as a request for
        // "red".
        return int(std::count_if(server.requests.begin(), server.requests.end(),
            [&](const QString& request) { return request.section('?', 0, 0) == name; }));
    }
    void next() { tap(1010, 960); }
    void previous() { tap(70, 960); }
    void back() { tap(40, 55 + Config::APPLE_TOP_OFFSET()); }

    PictureServer server {};
    std::shared_ptr<Sprite> layer {};
};
}

TEST_F(LightBoxTest, pagesThroughItsPictures)
{
    // "blue" is added twice but counted once, hence 3/3 below.
    open({"red", "green", "blue", "blue"}, "blue");
    EXPECT_TRUE(shows(blue));
    EXPECT_TRUE(sees("Holidays"));
    EXPECT_TRUE(sees("3/3"));
    previous();
    EXPECT_TRUE(shows(green));
    EXPECT_TRUE(sees("2/3"));
    seconds(1);
    // A drag to the right brings the previous picture.
    drag({300, 960}, {800, 960});
    EXPECT_TRUE(shows(red));
    EXPECT_TRUE(sees("1/3"));
    seconds(1);
    // There is none before it: it springs back.
    drag({300, 960}, {800, 960});
    seconds(1);
    EXPECT_TRUE(shows(red));
    // 200 x 100 fills the full width as 1080 x 540, so red at the left edge means that the picture
    // is back in its place.
    EXPECT_TRUE(shows(red, {5, 960}));
}

TEST_F(LightBoxTest, givesItsPicturesBack)
{
    ImageUse elsewhere;
    const QString url = server.url("red");
    LightBox::add({.url = url});
    open({"green"}, "green");
    EXPECT_TRUE(shows(green));
    previous();
    EXPECT_TRUE(shows(red));
    seconds(1);
    // Once it has been left, the picture is no longer in the cache, as nobody else uses it.
    EXPECT_EQ(ImageManager::getImageFromCache(server.url("green")), nullptr);
    // A second user of "red": closing the viewer must give back only its own use. The picture goes
    // when this one is released too.
    elsewhere = ImageUse(ImageManager::getImageFromCache(url));
    LightBox::close();
    EXPECT_FALSE(LightBox::isShowing());
    // The viewer counts as closed at once, but "closed" is told only after it has faded out.
    EXPECT_EQ(heard, "opened ");
    seconds(0.5);
    EXPECT_EQ(heard, "opened closed ");
    EXPECT_EQ(layer->childCount(), 0);
    EXPECT_TRUE(elsewhere);
    elsewhere.release();
    EXPECT_EQ(ImageManager::getImageFromCache(url), nullptr);
}

TEST_F(LightBoxTest, aChatPictureThatFailsIsTriedAgain)
{
    const QString url = server.url("late") + "[~~!!!~~]key";
    LightBox::add({.url = url, .crypt = true});
    LightBox::show(url);
    const auto fails = [this](int tries) {
        return untilTrue([&] { return requestsOf("late") == tries && ImageManager::imageLoadersCount() == 0; });
    };
    ASSERT_TRUE(fails(1));
    // The pauses grow with the number of tries. After the second, for example, there is still no
    // new request at 7 seconds, and by 10 seconds the third has failed.
    for (const auto& [tries, pause] : {std::pair {1, 3}, {2, 10}, {3, 20}, {4, 30}, {5, 30}, {6, 60}}) {
        frames();
        seconds(0.7 * pause);
        EXPECT_EQ(requestsOf("late"), tries);
        EXPECT_TRUE(sees("Loading"));
        seconds(0.3 * pause);
        ASSERT_TRUE(fails(tries + 1));
    }
    frames();
    // Seven tries have failed by now. A change of the connection brings the eighth without waiting
    // for the next pause.
    NetworkManager::S_CONNECTION_CHANGED.invoke();
    EXPECT_TRUE(fails(8));
}

TEST_F(LightBoxTest, aPictureOpenedWithoutAConnectionComesWithIt)
{
    for (const bool isChatPicture : {true, false}) {
        const QString name = isChatPicture ? "red" : "green";
        Reachability::setNetwork(false);
        LightBox::add({.url = server.url(name), .crypt = isChatPicture});
        LightBox::show(server.url(name));
        seconds(3);
        // Without a connection only the chat picture says that it is loading; once the connection
        // is back, both are requested exactly once.
        EXPECT_EQ(sees("Loading"), isChatPicture);
        Reachability::setNetwork(true);
        EXPECT_TRUE(untilTrue([&] { return requestsOf(name) == 1 && !sees("Loading"); }));
        EXPECT_TRUE(isChatPicture || shows(green)); // it has no key
        LightBox::close();
        seconds(1);
    }
}

TEST_F(LightBoxTest, aPreviewGivesWayToItsPicture)
{
    server.files["new"] = Pixels(460, 230, true, blue).toPng();
    // The server first has only 460 x 230, less than the 800 x 400 announced here. The viewer
    // shows it meanwhile and asks again, and by then the full picture is there.
    LightBox::add({.url = server.url("new"), .size = {800, 400}});
    LightBox::show(server.url("new"));
    EXPECT_TRUE(shows(blue));
    server.files["new"] = Pixels(800, 400, true, red).toPng();
    seconds(3);
    EXPECT_TRUE(shows(red));
}

TEST_F(LightBoxTest, aPictureThatFailsCanBeLeftForTheNext)
{
    LightBox::add({.url = server.url("late"), .crypt = true});
    open({"red"}, "late");
    ASSERT_TRUE(untilTrue([&] { return requestsOf("late") == 1 && ImageManager::imageLoadersCount() == 0; }));
    frames(2);
    // Paging must work although the failed picture is still waiting for its next try.
    next();
    EXPECT_TRUE(shows(red));
}

TEST_F(LightBoxTest, anOldChatPictureIsPutTogetherByTheKeyOfItsChat)
{
    // 11 x 11 tiles, each in its place but for the middle one, which lies at the top left.
    QString key;
    for (int tile = 0; tile < 121; ++tile) {
        // Tile 60 is row 5, column 5 counted from 0, the middle of 11 x 11. It is taken from place
        // 0, the others from their own.
        const int from = tile == 60 ? 0 : tile;
        // A dot and two digits to the base of 62 for each tile: place 100 becomes the digits 1 and
        // 38.
        key += QStringLiteral(".%1%2").arg(Config::BASE62()[from / 62]).arg(Config::BASE62()[from % 62]);
    }
    Pixels scrambled(110, 110, true, green);
    // The red square covers just place 0, so red in the middle of the screen proves that the tiles
    // were put together.
    scrambled.fill({0, 0, 10, 10}, red);
    server.files["old"] = scrambled.toPng();
    // The address carries no key, so the viewer has to take it from the chat that is open.
    ChatManager::openChatByVO(make<ChatVO>(QJsonObject {{"uid", "c1"}, {"securityKey", key}}));
    LightBox::add({.url = server.url("old"), .crypt = true});
    LightBox::show(server.url("old"));
    EXPECT_TRUE(shows(green, {540, 700}));
    EXPECT_TRUE(shows(red));
}

TEST_F(LightBoxTest, nobodyWaitsForAChatPictureThatIsNone)
{
    // These bytes arrive without an error but are no picture. Trying again would not help, so the
    // placeholder comes and "Loading" must not stay.
    server.files["broken"] = QByteArray(100, '\1');
    LightBox::add({.url = server.url("broken"), .crypt = true});
    LightBox::show(server.url("broken"));
    EXPECT_TRUE(shows(grey));
    seconds(3);
    EXPECT_FALSE(sees("Loading"));
}

TEST_F(LightBoxTest, aMissingPictureLeavesAPlaceholderThatCannotBeSaved)
{
    open({"missing"}, "missing");
    EXPECT_TRUE(shows(grey));
    // The button at the top right that saves a picture in the next test; here it must leave no
    // file behind.
    tap(1030, 55);
    EXPECT_FALSE(FilesSaveUtility::getIsFileExists(server.url("missing")));
}

TEST_F(LightBoxTest, savesThePictureOnShowUnderItsOwnAddress)
{
    open({"red", "green"}, "red");
    EXPECT_TRUE(shows(red));
    next();
    EXPECT_TRUE(shows(green));
    seconds(1);
    // The button must follow the paging and save "green", not the picture the viewer was opened
    // with.
    tap(1030, 55);
    EXPECT_TRUE(FilesSaveUtility::getIsFileExists(server.url("green")));
    EXPECT_FALSE(FilesSaveUtility::getIsFileExists(server.url("red")));
    // Clears away the saved file, which would outlast the test.
    Files::remove(Device::documentsFolder());
}

TEST_F(LightBoxTest, aSmallPreviewShowsUntilThePictureIsThere)
{
    // Holding the small picture keeps it in the cache, the only place it can come from once the
    // network is off.
    const ImageUse small = load("blue");
    Reachability::setNetwork(false);
    // The preview is found in the cache although its address has a key appended and it was loaded
    // without one.
    LightBox::add({.url = server.url("red"), .crypt = true, .smallPreview = server.url("blue") + "[~~!!!~~]key"});
    LightBox::show(server.url("red"), "Holidays");
    EXPECT_TRUE(shows(blue));
    EXPECT_EQ(requestsOf("red"), 0);
    // There is nothing to save yet, but the user need not wait for it.
    tap(1030, 55);
    EXPECT_TRUE(LightBox::isShowing());
    tap(540, 1500);
    EXPECT_FALSE(LightBox::isShowing());
    Reachability::setNetwork(true);
    // Closing the viewer must not take the preview from others who still use it.
    EXPECT_TRUE(small);
}

TEST_F(LightBoxTest, aPictureThrownAwayDoesNotComeBack)
{
    const ImageUse small = load("blue");
    // The server holds back its answer for "red" until letGo(), which lets the test choose the
    // moment of its arrival.
    server.held = "red";
    LightBox::add({.url = server.url("red"), .smallPreview = server.url("blue")});
    LightBox::show(server.url("red"));
    EXPECT_TRUE(shows(blue));
    // The request has to be under way before the drag, or there would be nothing to arrive late.
    ASSERT_TRUE(untilTrue([&] { return requestsOf("red") == 1; }));
    drag({540, 960}, {540, 1700});
    // It comes while its preview flies out.
    server.letGo();
    EXPECT_TRUE(LightBox::isShowing());
    // The picture that arrives must not stop the flight or bring the viewer back.
    EXPECT_TRUE(untilTrue([] { return !LightBox::isShowing(); }, 2));
}

TEST_F(LightBoxTest, asksAboutAPictureOfItsCaller)
{
    const auto picture = make<ImageBitmapData>("taken", 100, 100, false, green);
    const auto preview = [&] {
        heard.clear();
        LightBox::previewBitmap(picture, &onOk, &onCancel);
        seconds(1);
        EXPECT_TRUE(shows(green));
    };
    preview();
    tap("OK");
    // OK only tells the caller. The viewer stays open until the caller closes it.
    EXPECT_EQ(heard, "opened ok ");
    LightBox::close();
    seconds(1);

    preview();
    EXPECT_TRUE(Overlays::closeTopmost());
    seconds(1);
    // Closed from outside, it tells "closed" but not "cancel". The back button and the drag below
    // are choices of the user and tell both.
    EXPECT_EQ(heard, "opened closed ");

    preview();
    back();
    seconds(1);
    EXPECT_EQ(heard, "opened cancel closed ");

    preview();
    drag({540, 600}, {540, 1500});
    seconds(1);
    EXPECT_EQ(heard, "opened cancel closed ");
    // The bitmap belongs to the caller and has been used in four previews; none of them may
    // dispose it.
    EXPECT_FALSE(picture->isDisposed());
    EXPECT_FALSE(sees("OK"));
}

TEST_F(LightBoxTest, aListBringsMorePictures)
{
    const auto list = make<List>();
    for (const char* name : {"red", "green"})
        list->result.push_back(make<ListedPicture>(server.url(name)));
    // Without an address the viewer opens empty, with its title only, and waits for the list.
    LightBox::show(QString(), "Anna", false, list);
    seconds(1);
    EXPECT_TRUE(sees("Anna"));
    list->S_COMPLETE().invoke();
    // The list is disposed as soon as its result has been taken over.
    EXPECT_TRUE(list->isDisposed);
    EXPECT_TRUE(shows(red));
    seconds(0.5);
    EXPECT_TRUE(sees("1/2"));
    next();
    EXPECT_TRUE(shows(green));
    LightBox::close();
    seconds(1);

    // Left before it comes.
    const auto late = make<List>();
    LightBox::show(QString(), "Anna", false, late);
    seconds(1);
    tap(540, 960);
    EXPECT_FALSE(LightBox::isShowing());
    EXPECT_TRUE(late->isDisposed);
    // The answer comes after the viewer has closed and disposed the list; it must find nobody
    // listening.
    late->S_COMPLETE().invoke();
}

TEST_F(LightBoxTest, eachPictureHasItsOwnActions)
{
    for (const char* name : {"red", "green"})
        LightBox::add({.url = server.url(name), .imageActions = {make<Named>(name)}});
    LightBox::show(server.url("red"), "Holidays");
    EXPECT_TRUE(shows(red));
    const auto runAction = [this] {
        heard.clear();
        tap(1030, 55);
    };
    runAction();
    EXPECT_EQ(heard, "red ");
    next();
    EXPECT_TRUE(shows(green));
    runAction();
    EXPECT_EQ(heard, "green ");
    // Going back must find the action of "red" still usable; a disposed one would say "nobody".
    previous();
    EXPECT_TRUE(shows(red));
    runAction();
    EXPECT_EQ(heard, "red ");
}

TEST_F(LightBoxTest, opensTheLinkOfAnArticle)
{
    Application::provideOpener(&openAddress);
    opened.clear();
    open({"red"}, "red");
    seconds(1);
    // Only the web address may reach the opener. The file address and the bare path are tapped too
    // but must add nothing.
    for (const char* link : {"https://example.org/a", "file:///usr/bin/true", "/usr/bin/true"}) {
        LightBox::showLink(link, "Read more");
        frames();
        tap("Read more");
    }
    EXPECT_EQ(opened, "https://example.org/a");
    // The opener is static and would otherwise stay for the tests that follow.
    Application::provideOpener(nullptr);
}

TEST_F(LightBoxTest, aTapHidesTheControlsAndADragFadesThem)
{
    open({"red", "green"}, "red");
    LightBox::showLink("https://example.org", "Read more");
    EXPECT_TRUE(shows(red));
    seconds(0.6);
    tap(540, 1500);
    seconds(0.6);
    for (const char* text : {"Holidays", "1/2", "Read more"})
        EXPECT_FALSE(sees(text)) << text;
    // Paging works while the controls are hidden and does not bring them back; if it did, the next
    // tap would hide them.
    next();
    EXPECT_TRUE(shows(green));
    seconds(0.6);
    tap(540, 1500);
    seconds(0.6);
    for (const char* text : {"Holidays", "2/2", "Read more"})
        EXPECT_TRUE(sees(text)) << text;
}

TEST_F(LightBoxTest, waitsBelowADialog)
{
    open({"red", "green"}, "red");
    EXPECT_TRUE(shows(red));
    // What a dialog above the viewer does to it: paging, going back and dragging must have no
    // effect until it is activated again.
    Overlays::deactivate(Overlays::ImageViewer);
    next();
    back();
    drag({540, 600}, {540, 1500});
    seconds(1);
    EXPECT_TRUE(LightBox::isShowing());
    EXPECT_TRUE(sees("1/2"));
    Overlays::activate(Overlays::ImageViewer);
    next();
    EXPECT_TRUE(sees("2/2"));

    // Closed below it, it opens ready for use.
    Overlays::deactivate(Overlays::ImageViewer);
    // Closing still works while the viewer is inactive, and the next opening must not take over
    // that state.
    LightBox::close();
    seconds(1);
    open({"red"}, "red");
    seconds(1);
    back();
    EXPECT_FALSE(LightBox::isShowing());
    seconds(1);

    // Here the dialog is there before the viewer opens, so it has to start inactive.
    MobileGui::dialogShowed = true;
    open({"red"}, "red");
    seconds(1);
    back();
    EXPECT_TRUE(LightBox::isShowing());
    // Static, so it has to be put back for the tests that follow.
    MobileGui::dialogShowed = false;
}

TEST_F(LightBoxTest, turnsWithAnIPhoneWhenAsked)
{
    pose("ios", 420, {1080, 1920});
    const auto turn = [this](const char* orientation) {
        MobileGui::currentOrientation = orientation;
        NativeExtensionController::S_ORIENTATION_CHANGE.invoke();
        seconds(1);
    };
    open({"red", "green"}, "red", "Holidays", true);
    EXPECT_TRUE(shows(red));
    turn("rotatedLeft");
    // 200 x 100 on 1920 x 1080 is as wide as the phone is high.
    EXPECT_TRUE(shows(red, {540, 5}));
    // Turned to the left, the right edge of the picture lies at the bottom of the phone, so this
    // tap means next.
    tap(540, 1850);
    EXPECT_TRUE(shows(green));
    // The back button has turned as well and now lies at the top right of the upright stage.
    tap(1025, 40 + Config::APPLE_TOP_OFFSET());
    EXPECT_FALSE(LightBox::isShowing());
    seconds(1);

    // Opened without turning, though the phone still lies on its side: the picture stays 540 high,
    // from 690 to 1230, and y = 400 is black.
    open({"red"}, "red");
    EXPECT_TRUE(shows(red));
    EXPECT_TRUE(shows(black, {540, 400}));
    back();
    EXPECT_FALSE(LightBox::isShowing());
    MobileGui::currentOrientation = "default";
}

TEST_F(LightBoxTest, staysUprightInAnAppThatTurnsItself)
{
    const auto turn = [this](const char* orientation, QSize size) {
        // Here the app resizes its stage itself. The viewer must not turn the picture on top of
        // that.
        stage().resize(size);
        MobileGui::currentOrientation = orientation;
        seconds(1);
    };
    open({"red"}, "red", "Holidays", true);
    EXPECT_TRUE(shows(red));
    turn("rotatedLeft", {1920, 1080});
    turn("default", {1080, 1920});
    EXPECT_TRUE(shows(red, {5, 960}));
    EXPECT_TRUE(shows(black, {540, 400}));
    back();
    seconds(1);

    turn("rotatedLeft", {1920, 1080});
    open({"red"}, "red", "Holidays", true);
    // On the lying stage 200 x 100 becomes 1920 x 960, so red reaches the left edge without a
    // turn.
    EXPECT_TRUE(shows(red, {5, 540}));
    LightBox::close();
    turn("default", {1080, 1920});
}

TEST_F(LightBoxTest, opensAgainWhileItFades)
{
    open({"red"}, "red");
    EXPECT_TRUE(shows(red));
    LightBox::close();
    // Five frames are too few for the fading to end. The new opening takes over, and "closed" is
    // never told for the first.
    frames(5);
    open({"green"}, "green");
    EXPECT_TRUE(shows(green));
    seconds(1);
    EXPECT_EQ(heard, "opened opened ");
}

TEST_F(LightBoxTest, removingPicturesKeepsTheOneOnShow)
{
    open({"red", "green", "blue"}, "blue");
    EXPECT_TRUE(shows(blue));
    LightBox::remove(server.url("red"));
    // "blue" was the third of three and is now the second of two, still on show.
    EXPECT_TRUE(sees("2/2"));
    // Removing the picture on show closes the viewer, even though "green" is left.
    LightBox::remove(server.url("blue"));
    EXPECT_FALSE(LightBox::isShowing());
}
