/*
 * Plays the phone for NativeExtensionController. A test calls start() for a platform, reports
 * events through PhoneSide and looks at what the listeners heard or what was written to disk. To
 * see the calls in the other direction, one test provides a NotingPhone, which turns them into
 * text. The extension pointers in MobileGui are static and outlive a test, so the fixture clears
 * them at its end.
 */
#include "sys/nativeExtensionController/NativeExtensionController.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "data/Value.h"
#include "platform/Files.h"
#include "platform/Settings.h"
#include "platform/simulator/PhoneSide.h"
#include "support/StageTest.h"
#include "sys/store/Store.h"

namespace {
// Outside the fixture because the phones are made by a factory that has no access to the test. It
// keeps its content between tests, so whoever reads it clears it first.
QStringList calls;

class NotingPhone : public NativeBridge {
public:
    NativeValue call(const QString& name, const NativeArguments& arguments) override
    {
        QStringList texts;
        for (const NativeValue& argument : arguments)
            texts += std::get<QString>(argument);
        calls += name + '(' + texts.join(", ") + ')';
        return {};
    }
};

class NativeExtensionControllerTest : public StageTest {
protected:
    ~NativeExtensionControllerTest() override
    {
        MobileGui::mte = nullptr;
        MobileGui::androidExtension = nullptr;
    }

    void start(const QString& platform)
    {
        // The platform comes first because init() decides by it which extension there is; on a
        // desktop there is neither.
        pose(platform);
        NativeExtensionController::init();
    }

    // The lambdas refer to locals of the test body, while m_owner lives as long as the fixture.
    // Nothing should be reported once the body has been left.
    template <class Note> auto noting(Note note) { return bound(m_owner.get(), note); }

private:
    std::shared_ptr<Object> m_owner = make<TextValue>("notes");
};
}

TEST_F(NativeExtensionControllerTest, anIphoneIsTurned)
{
    start("ios");
    MobileGui::currentOrientation = "default";
    int turns = 0;
    NativeExtensionController::S_ORIENTATION_CHANGE.add(noting([&] { ++turns; }));
    struct Case {
        const char* level;
        const char* orientation;
        int turns;
    };
    // The rows build on each other, and turns is a running total. Level 5 changes nothing after
    // "rotatedLeft", and level 2 finds "default" already set by level 6, so neither adds a turn.
    for (const Case& row : std::initializer_list<Case> {{"1", "default", 0}, {"3", "rotatedLeft", 1},
             {"5", "rotatedLeft", 1}, {"4", "rotatedRight", 2}, {"6", "default", 3}, {"2", "default", 3}}) {
        PhoneSide::current()->report("orientationChaged", row.level);
        EXPECT_EQ(MobileGui::currentOrientation, row.orientation) << row.level;
        EXPECT_EQ(turns, row.turns) << row.level;
    }
}

TEST_F(NativeExtensionControllerTest, theMicrophoneIsAllowedOrDenied)
{
    start("android");
    QStringList answers;
    NativeExtensionController::S_PERMISSION.add(
        noting([&](const QString& name, bool granted) { answers += name + (granted ? " yes" : " no"); }));
    // "saveError" is neither a yes nor a no, so three reports give two answers.
    for (const char* level : {"true", "false", "saveError"})
        PhoneSide::current()->report("soundPermissionResult", level);
    EXPECT_EQ(answers, (QStringList {"recordSoundPermissions yes", "recordSoundPermissions no"}));
}

TEST_F(NativeExtensionControllerTest, nativeViewsGetTheirTexts)
{
    const QString path = Store::storeDirectory() + "/morvane.strings";
    // One pair of quotes is bare and the other already has backslashes. Both must come out with
    // exactly one backslash, not two.
    Settings::set("Lang.textSend", R"(Say "hi" or \"bye\")");
    start("android");
    NativeExtensionController::updateLanguageData();
    EXPECT_FALSE(Files::read(path));

    start("ios");
    // The file is filled with other content first, so the lines found below can only come from
    // this update.
    Files::write(path, QByteArray(100'000, 'x'));
    NativeExtensionController::updateLanguageData();
    const QStringList lines = QString::fromUtf8(Files::read(path).value_or("")).split('\n');
    // The text ends in a line break, so splitting its 36 lines leaves one empty piece at the end.
    EXPECT_EQ(lines.size(), 36 + 1);
    // Whole lines are compared, so the space after the semicolon counts.
    EXPECT_TRUE(lines.contains(R"("record.video.view.send"="Say \"hi\" or \"bye\""; )"))
        << lines.join('\n').toStdString();
}

TEST_F(NativeExtensionControllerTest, aStoppedEventGoesNoFurther)
{
    start("android");
    QStringList heard;
    auto& status = MobileGui::androidExtension->onStatus();
    status.add(noting([&](const StatusEvent& event) { heard += "first " + event.level; }));
    // Listeners hear an event in the order they were added. This one takes it by plain reference
    // to stop it, so "a" reaches the first listener and not the last, while "b" reaches both.
    status.add(noting([&](StatusEvent& event) {
        if (event.code == "Call.sendMessage")
            event.stop();
    }));
    status.add(noting([&](const StatusEvent& event) { heard += "last " + event.level; }));
    PhoneSide::current()->report("Call.sendMessage", "a");
    PhoneSide::current()->report("audioPlayer", "b");
    EXPECT_EQ(heard, (QStringList {"first a", "first b", "last b"}));
}

TEST_F(NativeExtensionControllerTest, argumentsGoInTheOrderOfThePhone)
{
    calls.clear();
    for (const char* id : {MorvaneExtension::EXTENSION_ID, MorvaneExtensionAndroid::EXTENSION_ID})
        NativeBridge::provide(id, [] { return make<NotingPhone>(); });
    // The caller gives the number before the surname, but the phone gets the surname first. The
    // same launchOrbifyn() arguments arrive unchanged on an iPhone and swapped on Android.
    make<MorvaneExtension>()->addContact("Ann", "+41", "Lee", "url");
    make<MorvaneExtension>()->launchOrbifyn("profile", "ann");
    make<MorvaneExtensionAndroid>()->launchOrbifyn("profile", "ann");
    // NotingPhone answers with an empty value, which the bridge turns into the text "null".
    EXPECT_EQ(make<MorvaneExtension>()->messagesFromNotifications(), "null");
    EXPECT_EQ(calls,
        (QStringList {"addContact(Ann, Lee, +41, url)", "launchOrbifyn(profile, ann)", "launchOrbifyn(ann, profile)",
            "messagesFromNotifications()"}));
}

TEST_F(NativeExtensionControllerTest, aDesktopHasNoNativeSide)
{
    start("desktop");
    EXPECT_FALSE(MobileGui::mte);
    EXPECT_FALSE(MobileGui::androidExtension);
    // With both extension pointers null, these calls must pass without reaching for a bridge.
    NativeExtensionController::shareText("nobody");
    NativeExtensionController::setAuthKey("key");
    EXPECT_EQ(make<MorvaneExtensionAndroid>()->getPickImage(), QString());
}
