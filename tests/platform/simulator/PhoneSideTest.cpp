/*
 * Takes the app's part towards the simulated phones: it calls the iPhone's and the Android phone's
 * extension, taps what they show on the stage and compares the events they send back. connect()
 * poses the platform, makes the phone and gathers its events as code and level. events() hands
 * that list over and empties it, so a comparison covers what came since the last one. Several
 * tests end by checking that nothing is left on the stage.
 */
#include "platform/simulator/PhoneSide.h"

#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "data/Value.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Pixels.h"
#include "platform/simulator/Gallery.h"
#include "support/StageTest.h"
#include "sys/imageManager/PictureServer.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace {
class PhoneSideTest : public StageTest {
protected:
    // Pictures and videos are real files, which would otherwise turn up in the pickers of later
    // tests.
    ~PhoneSideTest() override { Files::remove(Device::galleryFolder()); }

    template <class Phone> std::shared_ptr<Phone> connect(const char* platform)
    {
        pose(platform);
        const auto phone = make<Phone>();
        phone->onStatus().add(
            bound(m_owner.get(), [this](const StatusEvent& event) { m_events += event.code + ' ' + event.level; }));
        return phone;
    }

    // Lets three frames pass first, so that events still on their way are included. Calling it
    // without using the result drops what has come so far.
    QString events()
    {
        frames(3);
        return std::exchange(m_events, {}).join('|');
    }

    // Looks without emptying the list, for waits after which events() still has to tell the whole
    // sequence. A part of an event's text is enough.
    bool heard(const char* event) const { return !m_events.filter(event).isEmpty(); }

    static void speakGerman(MorvaneExtension& phone)
    {
        const QString words = Device::cacheFolder() + "/words";
        // The escaped quotes must survive reading: a later test looks for the word with its quotes
        // on a button.
        Files::write(words,
            R"x("attach.view.makePhoto"="Kamera";
"attach.view.sendVoice"="Ein \"Puzzle\"";
"attach.view.sendMoney"="Geld";
"record.video.view.send"="Senden";
)x");
        phone.updateLocalization(words);
    }
    static void photograph(const char* name) { Files::write(Gallery::pathOf(name), make<Pixels>(3, 2)->toPng()); }

private:
    std::shared_ptr<Object> m_owner = make<TextValue>("notes");
    QStringList m_events {};
};
}

TEST_F(PhoneSideTest, anIphonePicksAPicture)
{
    const auto phone = connect<MorvaneExtension>("ios");
    photograph("a.png");
    phone->showImagePicker();
    tap("Cancel");
    EXPECT_EQ(events(), "imagePicker didCancel");
    phone->showImagePicker();
    tap("a.png");
    // Asking empties the list, so the wait succeeds when this event comes alone in one round.
    EXPECT_TRUE(untilTrue([&] { return events() == "imagePicker didPick"; }));
    const auto picked = phone->pickedImage();
    ASSERT_TRUE(picked);
    EXPECT_EQ(picked->width(), 3);
    // The picture is handed over once; asking again gives none.
    EXPECT_FALSE(phone->pickedImage());
}

TEST_F(PhoneSideTest, aFingerUnlocksASecret)
{
    const auto phone = connect<MorvaneExtension>("ios");
    EXPECT_TRUE(phone->isTouchIDAvailable());
    phone->addTouchIDItem("41791234567", "secret");
    phone->getTouchIDItem("41791234567", "Pay with Touch ID");
    EXPECT_EQ(events(), "didAddTouchIDItem {}");
    tap("Touch the reader");
    EXPECT_EQ(events(), R"(didFetchTouchIDItem {"item":"secret"})");
    // Fetching a secret doesn't use it up: the reader is offered again, and this time cancelled.
    phone->getTouchIDItem("41791234567", "Pay with Touch ID");
    tap("Cancel");
    EXPECT_EQ(events(), "didFailFetchTouchID {}");
    phone->getTouchIDItem("another", "Pay with Touch ID");
    // For an unknown key the failure comes without troubling the finger.
    EXPECT_FALSE(sees("Cancel"));
    EXPECT_EQ(events(), "didFailFetchTouchID {}");
}

TEST_F(PhoneSideTest, anAndroidPhoneShowsCalls)
{
    const auto phone = connect<MorvaneExtensionAndroid>("android");
    phone->startCall(true, "Anna", {}, "u1");
    EXPECT_TRUE(sees("Anna: ringing"));
    phone->onCallStarted(true);
    EXPECT_EQ(events(), R"(Call.sendMessage {"type":"hello"})");
    EXPECT_TRUE(sees("connecting"));
    // Our own hello isn't enough: the call counts as connected once the other side's has come.
    phone->onCallMessage(R"({"type":"hello"})");
    EXPECT_TRUE(sees("connected"));
    tap("Hang up");
    EXPECT_EQ(events(), "Call.call callEnded");

    // With false the call comes in, so it offers to refuse or answer instead of ringing at the
    // other end.
    phone->startCall(false, "Anna", {}, "u1");
    tap("Refuse");
    phone->startCall(false, "Anna", {}, "u1");
    tap("Answer");
    EXPECT_EQ(events(), "Call.call rejectCall|Call.call acceptCall");
    phone->startCall(true, "Anna", {}, "u1");
    phone->closeCall();
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(PhoneSideTest, anIphoneShowsCalls)
{
    const auto phone = connect<MorvaneExtension>("ios");
    phone->showCalleeDialingView({.id = "u2", .name = "Anna"}, "u1");
    tap("Answer");
    phone->showCalleeCallView();
    EXPECT_TRUE(sees("Anna: connected"));
    tap("Hang up");
    EXPECT_EQ(events(), "call didAcceptCall|call didFinishCall");
    phone->showCallerDialingView({.id = "u2", .name = "Anna"}, "u1");
    phone->hideCallView();
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(PhoneSideTest, messagesAreWrittenInTheIphonesOwnView)
{
    const auto phone = connect<MorvaneExtension>("ios");
    speakGerman(*phone);
    phone->inputViewShow({}, "Type a message");
    frames(2);
    tap("Type a message");
    type("Hi");
    EXPECT_EQ(phone->typedText(), "Hi");
    tap("+");
    frames(2);
    // Drops what showing the view and opening its menu reported, so that the comparison below has
    // the two taps alone.
    events();
    tap("Kamera");
    tap("Senden");
    EXPECT_EQ(events(), R"(inputViewAttach makePhoto|inputViewSend {"message":"Hi"})");
    phone->inputViewHide();
    EXPECT_EQ(texts(), QStringList());
    EXPECT_FALSE(phone->snapshotOfCurrentInputView());
}

TEST_F(PhoneSideTest, theIphonesOwnViewSendsStickersVoicesAndVideos)
{
    const auto phone = connect<MorvaneExtension>("ios");
    speakGerman(*phone);
    phone->inputViewSetup();
    phone->inputViewShow({}, "Type a message");
    frames(2);
    events();
    tap("😊");
    tap("woman-gesturing-no");
    EXPECT_EQ(events(), "inputViewSticker id_108");

    tap("🎤");
    tap("Allow");
    tap("⏹");
    // Waits with heard(), since events() would take the event away before the next line can look
    // at its length.
    ASSERT_TRUE(untilTrue([this] { return heard("didRecordVoice"); }));
    EXPECT_TRUE(events().contains(R"("duration":1)"));

    Files::write(Gallery::pathOf("a.mp4"), "video");
    Files::write(Gallery::pathOf("own.png"), "picture");
    tap("+");
    tap("🎬");
    tap("a.mp4");
    const QString picked = events();
    EXPECT_TRUE(picked.startsWith(R"(didPickVideo {"duration":1)"));
    phone->removeFile(Json::parse(picked.mid(picked.indexOf('{')))["preview"].toString()); // once it is sent
    // Removing the video's preview must not touch a picture that lay in the gallery before.
    EXPECT_TRUE(QFile::exists(Gallery::pathOf("own.png")));

    phone->inputViewDisablePayButton();
    tap("+");
    EXPECT_TRUE(sees("Ein \"Puzzle\""));
    EXPECT_FALSE(sees("Geld"));

    phone->inputViewDisableAttachButton(); // for a question
    EXPECT_FALSE(sees("🎤"));
    EXPECT_TRUE(sees("😊"));
}

TEST_F(PhoneSideTest, theIphonesOwnViewGrowsWithItsText)
{
    const auto phone = connect<MorvaneExtension>("ios");
    phone->inputViewShow({}, "Type a message");
    // Takes the last event, as a change may report several positions on the way. Without a number
    // in it the result is 0.
    const auto top = [this] {
        static const QRegularExpression number(R"x("inputViewY":(\d+))x");
        return number.match(events().section('|', -1)).captured(1).toInt();
    };
    const int one = top();
    phone->inputViewSetText("1\n2\n3\n4\n5");
    const int five = top();
    // Positions count from the top, so a view that grows upwards has a smaller one.
    EXPECT_LT(five, one - 100);
    // Asks for a top 50 lower than the text would like; the view has to obey and stay smaller than
    // its five lines.
    phone->inputViewSetMaxTopY(five + 50);
    EXPECT_EQ(top(), five + 50);
}

TEST_F(PhoneSideTest, anAndroidPhoneRecordsAndPlays)
{
    const auto phone = connect<MorvaneExtensionAndroid>("android");
    const QString folder = Device::cacheFolder();
    const QString path = folder + "/recorded.mp4";
    phone->startRecord(folder);
    untilTrue([] { return false; }, 0.5);
    phone->stopRecord();
    // The file may be finished some time after stopRecord() returns, so wait for its size, not
    // just its name.
    EXPECT_TRUE(untilTrue([&path] { return QFileInfo(path).size() > 8'000; }));

    PictureServer server;
    server.files["a"] = Files::read(path).value_or("");
    const QString url = server.url("a");
    const auto report = [&url](const char* event) { return QString(R"(audioPlayer {"%1":"%2"})").arg(event, url); };
    phone->play(url, "id", folder, true);
    EXPECT_TRUE(untilTrue([this] { return heard("startPlaying"); }));
    phone->pause(url, "id");
    // The recording lasts about half a second, so without the pause it would have ended within
    // these 0.8 seconds.
    EXPECT_FALSE(untilTrue([this] { return heard("didFinishPlaying"); }, 0.8));
    phone->play(url, "id", folder, true);
    EXPECT_TRUE(untilTrue([this] { return heard("didFinishPlaying"); }));
    // "startLoading" stands there once: the second play goes on without loading the sound again.
    EXPECT_EQ(events(),
        (QStringList {
             report("startLoading"), report("startPlaying"), report("startPlaying"), report("didFinishPlaying")})
            .join('|'));
}

TEST_F(PhoneSideTest, aLargeGalleryHasPages)
{
    const auto phone = connect<MorvaneExtension>("ios");
    // Names from 10 to 39 have two digits each, so they sort by name as by number and 39 comes
    // last.
    for (int i = 10; i < 40; ++i)
        photograph(qPrintable(QString::number(i) + ".png"));
    phone->showImagePicker();
    EXPECT_FALSE(sees("39.png"));
    // Turns pages until the last picture shows; the limit keeps a broken "More" from looping
    // forever.
    for (int page = 0; page < 10 && !sees("39.png"); ++page)
        tap("More");
    // After the last page "More" starts again at the first, and the next tap leads on from there.
    tap("More");
    EXPECT_TRUE(sees("10.png"));
    tap("More");
    EXPECT_FALSE(sees("10.png"));
    tap("Cancel");
    EXPECT_EQ(texts(), QStringList());
}

TEST_F(PhoneSideTest, foreignNamesStayInTheGallery)
{
    // Just the last part of a path counts, and without its leading dot. Of ".." nothing remains,
    // so it gets a name of its own.
    EXPECT_EQ(Gallery::pathOf("../../keys/.items"), Device::galleryFolder() + "/items");
    EXPECT_EQ(Gallery::pathOf(".."), Device::galleryFolder() + "/unnamed");
}
