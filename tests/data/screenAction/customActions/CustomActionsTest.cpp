/*
 * Runs the app's actions against the test server and checks what each reports, what the server
 * kept and what the screen shows. The fixture starts the app and signs in. `run()` turns both
 * signals of an action into lines of `outcomes`, and `outcome()` waits for the first line and
 * takes it out. A line is "done " or "failed " followed by the text of the result, so nothing
 * after the space means that no text came with it. Tests that need a picture, a contact or an open
 * chat prepare it first.
 */
#include "data/ChatMessageInvoiceData.h"
#include "data/screenAction/ActionsSequence.h"
#include "data/screenAction/customActions/AddInvoiceAction.h"
#include "data/screenAction/customActions/AddUserToContactsAction.h"
#include "data/screenAction/customActions/BlockUserAction.h"
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"
#include "data/screenAction/customActions/UpdateChannelSettingsAction.h"
#include "data/screenAction/customActions/UploadChannelAvatarAction.h"
#include "data/screenAction/customActions/UploadPublicImageAction.h"
#include "gui/lightbox/IBitmapProvider.h"
#include "gui/lightbox/SaveOpenImageAction.h"
#include "platform/Files.h"
#include "platform/simulator/Gallery.h"
#include "screens/actions/SelectImageAction.h"
#include "support/AppTest.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ContactVO.h"

namespace {
// Outlives a single test, so the constructor of the fixture empties it.
QStringList outcomes;

class CustomActionsTest : public AppTest {
protected:
    CustomActionsTest()
    {
        outcomes.clear();
        start();
        signIn();
    }

    // The listeners are added before `execute()`, because an action may answer while it is still
    // running. Both are plain functions, as the plus sign forces, and can therefore write to
    // `outcomes` but not to the fixture.
    void run(const std::shared_ptr<IAction>& action, const std::shared_ptr<Object>& data = nullptr)
    {
        action->getSuccessSignal()->add(
            +[](const std::shared_ptr<Object>& result) { outcomes += "done " + TextValue::of(result); });
        action->getFailSignal()->add(
            +[](const std::shared_ptr<Object>& reason) { outcomes += "failed " + TextValue::of(reason); });
        action->setData(data);
        action->execute();
        // Holds the action while its answer is on the way, and lets a test execute the same one
        // again. The next run replaces it.
        running = action;
    }
    QString outcome()
    {
        // A timeout is recorded as a failure and gives an empty string, so the caller's comparison
        // fails too instead of reading from an empty list.
        EXPECT_TRUE(untilTrue([] { return !outcomes.isEmpty(); }));
        return outcomes.isEmpty() ? QString() : outcomes.takeFirst();
    }

    static std::shared_ptr<ImageBitmapData> picture(int width = 400, int height = 100)
    {
        return make<ImageBitmapData>("picture", width, height);
    }
    static std::shared_ptr<ChatUserVO> person(const char* uid)
    {
        return make<ChatUserVO>(QJsonObject {{"uid", uid}, {"name", "Ada"}});
    }
    // A missing file is decoded as empty bytes, so callers must check the result before using it.
    std::shared_ptr<Pixels> kept(const QString& file)
    {
        return Pixels::decode(Files::read(server.dataFolder() + "/files/" + file).value_or(QByteArray()));
    }

    std::shared_ptr<IAction> running {};
};

class Owner : public Object {
public:
    void onDone(const std::shared_ptr<Object>& result) { outcomes += "done " + TextValue::of(result); }
    void onFailed(const std::shared_ptr<Object>& reason) { outcomes += "failed " + TextValue::of(reason); }
};

// Starts without a bitmap, so a test can run an action both before and after there is something to
// show.
class View : public Object, public IBitmapProvider {
public:
    std::shared_ptr<ImageBitmapData> getBitmapData() const override { return shown; }
    std::shared_ptr<ImageBitmapData> shown {};
};
}

TEST_F(CustomActionsTest, aPictureGoesOutWithAThumbOnWhite)
{
    const auto source = picture();
    run(make<UploadPublicImageAction>(), source);
    // The action takes the picture over: after `run()` it is disposed and must not be used again.
    EXPECT_TRUE(source->isDisposed());
    // The result is the file's id at the server, and the thumb lies beside it under the same id
    // with a suffix.
    const QString uid = outcome().remove("done ");
    const auto image = kept(uid);
    const auto thumb = kept(uid + ".thumb");
    ASSERT_TRUE(image && thumb) << uid.toStdString();
    EXPECT_EQ(image->rect().size(), QSize(400, 100));
    // A quarter of 400 by 100, so the proportions are kept.
    EXPECT_EQ(thumb->rect().size(), QSize(100, 25));
    // Nothing was painted into the source, and the stored picture is opaque white there.
    EXPECT_EQ(image->pixel(200, 50), 0xFFFFFFFF);
}

TEST_F(CustomActionsTest, everyAnswerOfTheServerEndsInAReport)
{
    const QString noUse = "failed Something went wrong.";
    struct Case {
        const char* order;
        std::shared_ptr<IAction> action;
        std::shared_ptr<Object> data;
        QString expected;
    };
    // An `answer` order sets the reply to one call, and `fail` makes that call end with a code and
    // a text, which both reach the report after "Warning". An empty answer or null where an id is
    // expected gives the general message. The row without an order sends no picture at all.
    // Nothing in this loop takes `nonsense on` back, so a new row is better placed above it.
    for (const Case& c : std::initializer_list<Case> {
             {"answer files.savePublicImage {}", make<UploadPublicImageAction>(), picture(), noUse},
             {"fail files.savePublicImage file.01 Full", make<UploadPublicImageAction>(), picture(),
                 "failed Warning file.01 Full"},
             {"", make<UploadPublicImageAction>(), nullptr, "failed "},
             {"answer irc.setAvatar null", make<UploadChannelAvatarAction>("c"), picture(), noUse},
             {"answer irc.setAvatar \"f7\"", make<UploadChannelAvatarAction>("c"), picture(), "done f7"},
             {"answer irc.updateSetting true", make<UpdateChannelSettingsAction>("c", "back"), make<TextValue>("f8"),
                 "done f8"},
             {"fail irc.updateSetting irc..04 No", make<UpdateChannelSettingsAction>("c", "back"),
                 make<TextValue>("f8"), "failed Warning irc..04 No"},
             {"answer memobook.addContact false", make<AddUserToContactsAction>(), person("u2015"), "failed "},
             {"nonsense on", make<UploadPublicImageAction>(), picture(), "failed Server cannot respond"},
             {"away 3", make<UpdateChannelSettingsAction>("c", "back"), make<TextValue>("f8"),
                 "failed Please provide internet connection."},
         }) {
        if (*c.order)
            server.tell(c.order);
        // The condition never holds, so this simply lets the app run for 0.2 seconds before the
        // next action starts.
        untilTrue([] { return false; }, 0.2);
        run(c.action, c.data);
        EXPECT_EQ(outcome(), c.expected) << c.order;
    }
}

TEST_F(CustomActionsTest, thePictureSourceAlwaysAnswersOnce)
{
    // `source` is the button to tap in the first dialog, or the back key when empty. `choice` is
    // what to tap after it, and empty when no second question is expected.
    struct Case {
        QString source;
        QString choice;
        QString expected;
    };
    for (const Case& c : {Case {"", "", "failed "}, {"Select from Gallery", "Cancel", "failed "},
             {"Select from Gallery", "no.png", "failed Select from gallery error"},
             {"Make Photo", "", "failed Camera not supported"}}) {
        // Text under the name of a picture: it can be picked in the gallery but not decoded, which
        // leads to the gallery error.
        Files::write(Gallery::pathOf("no.png"), "no picture");
        run(make<SelectImageAction>());
        ASSERT_TRUE(until("Select image"));
        untilTrue([] { return false; }, 0.5);
        // An open dialog is no answer yet.
        EXPECT_TRUE(outcomes.isEmpty());
        if (c.source.isEmpty())
            pressKey("back");
        else
            tap(c.source);
        if (!c.choice.isEmpty()) {
            ASSERT_TRUE(until(c.choice));
            tap(c.choice);
        }
        untilTrue([] { return false; }, 0.5);
        // The whole list is compared after a pause, so a second report would fail the test.
        // `outcome()` would miss it, since it takes the first line and looks no further.
        EXPECT_EQ(outcomes, QStringList {c.expected}) << c.source.toStdString();
        EXPECT_FALSE(sees("Select image"));
        outcomes.clear();
    }
}

TEST_F(CustomActionsTest, aPickedPictureBecomesAChannelsBackground)
{
    Files::write(Gallery::pathOf("sea.png"), make<Pixels>(400, 100)->toPng());
    const auto owner = make<Owner>();
    const auto sequence = make<ActionsSequence>(bind<&Owner::onDone>(owner.get()), bind<&Owner::onFailed>(owner.get()));
    // Neither action is given data here. The picked picture is the result of the first, and the
    // sequence hands it to the second as its data.
    sequence->addAction(make<SelectImageAction>());
    sequence->addAction(make<UploadPublicImageAction>());
    sequence->execute();
    ASSERT_TRUE(until("Select image"));
    untilTrue([] { return false; }, 0.5);
    tap("Select from Gallery");
    ASSERT_TRUE(until("sea.png"));
    tap("sea.png");
    const auto image = kept(outcome().remove("done "));
    ASSERT_TRUE(image);
    // The size of the gallery file shows that the picked picture itself arrived, and not some
    // other upload.
    EXPECT_EQ(image->rect().size(), QSize(400, 100));
}

TEST_F(CustomActionsTest, aShownPictureIsSavedAndThenOpened)
{
    pose("android");
    const auto view = make<View>();
    const auto action = make<SaveOpenImageAction>("https://example.org/a.jpg", view);
    EXPECT_EQ(action->getIconClass(), IconId::DownloadIcon);
    // Without a bitmap the action must stay at its first stage, or the next tap would try to open
    // a picture that was never saved.
    action->execute(); // there is nothing to see yet
    EXPECT_EQ(action->getIconClass(), IconId::DownloadIcon);
    view->shown = picture();
    action->execute();
    EXPECT_TRUE(until("Saved"));
    EXPECT_EQ(action->getIconClass(), IconId::PhotoIcon);
    // The same call now does the second job: the picture is saved, so it is opened instead of
    // being saved again.
    action->execute();
    EXPECT_TRUE(sees("Photos"));
}

TEST_F(CustomActionsTest, aStrangerBecomesAContactAndIsBlocked)
{
    // Static, because a plain function cannot capture a local variable. It is reset by hand, since
    // a static keeps its value when the test is repeated in one process.
    static bool loaded;
    loaded = false;
    ContactsManager::load([] { loaded = true; });
    ASSERT_TRUE(untilTrue([] { return loaded; }));
    // Counted after loading, so that the contacts arriving from the server are not taken for the
    // new one.
    const auto before = ContactsManager::getContacts()->size();
    run(make<AddUserToContactsAction>(), person("u2015"));
    running->execute(); // a second tap
    EXPECT_EQ(outcome(), "done ");
    // The second tap came while the first was under way, and must not lead to a second request.
    EXPECT_EQ(server.callsOf("memobook.addContact"), 1);
    EXPECT_EQ(ContactsManager::getContacts()->size(), before + 1);

    static QString blocked;
    UsersManager::USER_BLOCK_CHANGED.add(+[](const QString& uid, UserBlockStatusType) { blocked = uid; });
    run(make<BlockUserAction>(), person("u2015"));
    // `outcome()` has taken the line of the first action, so this one line belongs to the block. A
    // late report from the second tap would make it two.
    EXPECT_EQ(outcomes.size(), 1);
    EXPECT_TRUE(untilTrue([] { return blocked == "u2015"; }));
}

TEST_F(CustomActionsTest, anInvoiceGoesToThePartnerOfTheOpenChat)
{
    ChatManager::openChatByUserUIDs({"u2000"});
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    const auto chat = ChatManager::getCurrentChat();
    static std::shared_ptr<InvoiceDialogData> dialog;
    DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        dialog = std::dynamic_pointer_cast<InvoiceDialogData>(data);
    });
    make<AddInvoiceAction>()->execute();
    ASSERT_TRUE(dialog);
    dialog->amount = "12.5";
    dialog->currency = "EUR";
    dialog->message = "Lunch";
    // Sends as the dialog's button would. The dialog is filled in first, because the handler reads
    // the values from the data passed to it.
    dialog->onSend(*dialog);
    std::shared_ptr<ChatMessageInvoiceData> sent;
    ASSERT_TRUE(untilTrue([&] {
        chat->message(); // deciphers it
        const auto payload = chat->messageVO() ? chat->messageVO()->systemMessageVO() : nullptr;
        sent = payload ? payload->invoiceVO() : nullptr;
        // A payload alone does not end the wait: the message must also have a positive id.
        return sent && chat->messageID() > 0;
    }));
    EXPECT_EQ(sent->amount, 12.5);
    EXPECT_EQ(sent->message, "Lunch");
    // The dialog was given an amount, a currency and a text. Both uids and the phone number are
    // filled in on the way, so they are checked here.
    EXPECT_EQ(sent->fromUserUID, "u1000");
    EXPECT_EQ(sent->toUserUID, "u2000");
    EXPECT_EQ(sent->phone, "+41791234567");
}

TEST(OpenOrbifynProfileActionTest, aNicknameAddsNothingToTheAddress)
{
    // Unescaped, the & would begin another parameter and the # would cut off the rest as a
    // fragment. Escaped they become %26 and %23, and = becomes %3D, so the nickname stays one
    // value and the two parameters after it survive.
    EXPECT_TRUE(OpenOrbifynProfileAction::webPage("a&b=#c").endsWith("?nickname=a%26b%3D%23c&frommvx=1&mob=1"));
}
