/*
 * Runs the phonebook on a made-up address book and checks what becomes of its entries. The
 * constructor provides the book and starts the manager; load signs in and waits for the first
 * S_PHONES, after which the lists can be read. The handlers capture nothing, so what they note is
 * kept in statics that the tests read or clear. Further tests cover calling codes, searching, the
 * list kept from an earlier run, and invitations from the dialog to the day the friend joins.
 */
#include "sys/phonebookManager/PhonebookManager.h"

#include "data/SectionTitle.h"
#include "platform/AddressBook.h"
#include "platform/Application.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/AuthState.h"
#include "sys/auth/SessionEnd.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/phonebookManager/Invitations.h"
#include "sys/phonebookManager/phoneWithCode.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/PhonebookUserVO.h"

namespace {
class PhonebookManagerTest : public EngineTest {
protected:
    PhonebookManagerTest()
    {
        // The permission is read anew at each question, so a test can give it while the manager is
        // running.
        AddressBook::provide({.isAllowed = [] { return isAllowed; }, .read = &readBook});
        PhonebookManager::init();
        PhonebookManager::S_PHONES.add(+[] { ++updates; });
        DialogManager::S_SHOW.add(&onDialog);
    }

    static void readBook(const Answer<AddressBook::Entries>& answer)
    {
        ++readings;
        // Numbers in several spellings: Aunt Anna and Annie share one, one entry has no name, and
        // the last is the user's own. The own one is left out, so seven entries make six rows.
        answer({{"Zoe", "+41 79 999-99-99"}, {"Aunt Anna", "0041 (79) 000 20 01"}, {"Annie", "+41790002001"},
            {"Yuki", "+41 79 000 20 10"}, {"", "41791111111"}, {"Zz taxi", "9990"}, {"Me", "079 123 45 67"}});
    }

    static void onDialog(const ScreenClass* screen, const std::shared_ptr<ScreenData>& data)
    {
        // Both are kept after the dialog has closed, until the next one shows.
        dialog = std::dynamic_pointer_cast<DialogData>(data);
        dialogName = screen->name();
    }

    void load()
    {
        signIn();
        ASSERT_TRUE(untilTrue([] { return updates > 0; }));
        DialogManager::closeDialog(); // the login's
    }

    static void choose(int button)
    {
        // Closed before the callback, so a dialog that the callback opens is not the one closed
        // here. The data is still at hand, as closing does not clear it.
        DialogManager::closeDialog();
        dialog->callback(button, {}, {});
    }

    // Turns rows into comparable texts: titles in brackets, search hits with "found" before the
    // name. A row of another type is passed over.
    static QStringList textsOf(const PhonebookManager::Rows& rows)
    {
        QStringList texts;
        for (const auto& row : rows) {
            if (const auto title = std::dynamic_pointer_cast<SectionTitle>(row))
                texts += '[' + title->title + ']';
            else if (const auto person = std::dynamic_pointer_cast<UserView>(row))
                texts += person->name();
            else if (const auto point = std::dynamic_pointer_cast<EntryPointVO>(row))
                texts += point->title;
            else if (const auto hit = std::dynamic_pointer_cast<ContactSearchVO>(row))
                texts += "found " + hit->entry()->name();
        }
        return texts;
    }

    // Counts through getMyPhones in its own order: 0 and 1 are the two Annies, 2 is Yuki, 3 is
    // Zoe.
    static PhonebookManager::Entry entry(int index)
    {
        return std::dynamic_pointer_cast<PhonebookUserVO>(PhonebookManager::getMyPhones().at(std::size_t(index)));
    }

    static inline bool isAllowed = true;
    static inline int readings = 0;
    static inline int updates = 0;
    static inline std::shared_ptr<DialogData> dialog {};
    static inline QString dialogName {};
};
}

TEST_F(PhonebookManagerTest, theServerTellsWhoOfTheAddressBookUsesTheApp)
{
    load();
    EXPECT_EQ(readings, 1);
    const QStringList all = textsOf(PhonebookManager::getAllPhones());
    EXPECT_EQ(all.mid(0, 3), QStringList({"[Help]", "Support", "[Friends]"}));
    // Anna and Yuki are contacts too, but show under the names of the address book.
    EXPECT_EQ(all.filter("Anna Keller"), QStringList());
    // Aunt Anna appears as a second Annie: entries with one number get one name. The entry without
    // a name comes last.
    EXPECT_EQ(all.mid(all.indexOf("[Tandem]")),
        QStringList({"[Tandem]", "Annie", "Annie", "Yuki", "[Other]", "Zoe", "Zz taxi", ""}));

    EXPECT_EQ(PhonebookManager::getUsernameByPhone("user41790002010"), "Yuki");
    EXPECT_EQ(PhonebookManager::getUsernameByPhone("user41790000000"), "");
    // The second is Yuki's number with one more digit: a number has to match as a whole, not by
    // its beginning.
    for (const char* stranger : {"user41790009990", "user417900020101"})
        EXPECT_EQ(PhonebookManager::getUsernameByPhone(stranger), "") << stranger;
    EXPECT_EQ(PhonebookManager::getUserModelByUserUID("u2010"), entry(2));

    const auto hits = PhonebookManager::filterByName(PhonebookManager::getAllPhones(), "YUK", "Friends");
    // A hit is wrapped in a row of its own under the given title; without hits there is not even
    // the title.
    EXPECT_EQ(textsOf(hits), QStringList({"[Friends]", "found Yuki"}));
    EXPECT_TRUE(PhonebookManager::filterByName(PhonebookManager::getAllPhones(), "qqq", "Friends").empty());
    // Only Zoe's number has 9999 in it; the taxi's 9990 does not.
    EXPECT_EQ(PhonebookManager::filterBy(PhonebookManager::getMyPhones(), "9999", {"name", "phone"}).size(), 1u);

    SessionEnd::come();
    EXPECT_TRUE(PhonebookManager::getMyPhones().empty());
}

TEST_F(PhonebookManagerTest, whoHasNoTurkishKeyboardFindsIbrahim)
{
    const PhonebookManager::Rows rows {
        make<PhonebookUserVO>(QJsonObject {{"name", "İbrahim Işık"}, {"phone", "41790000077"}})};
    // Dotted and dotless i, large or small, have to count as one letter on both sides, in the name
    // and in what was typed.
    for (const char* typed : {"ibrahim", "İBRAHİM", "Ibrahim", "işik"})
        EXPECT_FALSE(PhonebookManager::filterByName(rows, typed, "Friends").empty()) << typed;
}

TEST_F(PhonebookManagerTest, whatTheLastRunKnewShowsUntilTheServerKnowsBetter)
{
    load();
    const QJsonObject zoe {{"uid", "u2999"}, {"phone", Crypter::getBaseNumber(41799999999)}};
    // Stands in for the list of an earlier run, with someone in it whom the server no longer
    // knows.
    Store::save(Store::VAR_PHONEBOOK_USERS, QJsonArray {zoe}); // she has left the bank since
    Store::save(Store::VAR_PHONEBOOK_USERS_HASH, "of that time");
    static bool wasKnown = false;
    // Remembered over all updates: the final list is without her, so a look at the end could not
    // tell that she was ever shown.
    PhonebookManager::S_PHONES.add(+[] { wasKnown |= PhonebookManager::getUserModelByUserUID("u2999") != nullptr; });
    // As after a restart
    SessionEnd::come();
    Auth::S_AUTHORIZED.invoke();
    ASSERT_TRUE(untilTrue([] { return PhonebookManager::isReady(); }));
    EXPECT_TRUE(wasKnown);
    EXPECT_FALSE(PhonebookManager::getUserModelByUserUID("u2999"));
    EXPECT_TRUE(PhonebookManager::getUserModelByUserUID("u2010"));
    EXPECT_EQ(PhonebookManager::getMyPhones().size(), 6u);
}

TEST_F(PhonebookManagerTest, aNumberHasItsCallingCodeHoweverItIsWritten)
{
    // The user's own number decides how a number without a calling code is read. For a Swiss user
    // 079 000 20 10 loses its 0 and gets 41; for a Russian one the leading 8 gives way to 7. A
    // number that has its code stays as it is, even a Swiss one for an American user.
    for (const auto& [own, written, number] : {
             std::tuple {41791234567, "+1 (415) 555-1234", "14155551234"},
             {41791234567, "001 415 555 1234", "14155551234"},
             {41791234567, "079 000 20 10", "41790002010"},
             {41791234567, "41790002010", "41790002010"},
             {41791234567, "+41 (0)79 000 20 10", "41790002010"},
             {41791234567, "0900 12", "4190012"},
             {41791234567, "12345", "4112345"},
             {41791234567, "", ""},
             {14155550000, "(415) 555-1234", "14155551234"},
             {14155550000, "41790002010", "41790002010"},
             {33612345678, "06 12 34 56 79", "33612345679"},
             {79161234567, "8 (916) 123-45-68", "79161234568"},
         }) {
        // Only the phone matters here; the profile is replaced for each row of the table.
        AuthState::get().apply(
            {{"profile", QJsonObject {{"uid", "u1"}, {"name", "Ann"}, {"phone", qint64(own)}}}}, false);
        EXPECT_EQ(phoneWithCode(written), number) << own;
    }
}

TEST_F(PhonebookManagerTest, aPermissionGivenLaterIsEnough)
{
    isAllowed = false;
    load();
    EXPECT_TRUE(PhonebookManager::getMyPhones().empty());
    EXPECT_FALSE(PhonebookManager::isHasPermissionToContacts());
    // An update came without permission too, so only a further one tells that the book was read
    // again.
    const int before = updates;
    isAllowed = true;
    // Coming back to the app is what makes the manager look at the permission again.
    Application::onActivate().call();
    ASSERT_TRUE(untilTrue([&] { return updates > before; }));
    EXPECT_EQ(PhonebookManager::getMyPhones().size(), 6u);
}

TEST_F(PhonebookManagerTest, anInvitedFriendJoins)
{
    load();
    static QList<bool> results;
    PhonebookManager::S_USER_INVITED.add(
        +[](const PhonebookManager::Invitation& invitation) { results += invitation.success; });
    const auto zoe = entry(3);
    PhonebookManager::invite(zoe);
    choose(2);
    // Declining reports a failure at once, and the server hears nothing of it.
    EXPECT_EQ(results, QList<bool>({false}));
    EXPECT_EQ(callsOf("phonebook.invite"), 0);

    PhonebookManager::invite(zoe);
    choose(1);
    // Cleared so that a second question would be noticed.
    dialog = nullptr;
    PhonebookManager::invite(zoe);
    EXPECT_EQ(dialog, nullptr) << "the first invitation is on its way";
    ASSERT_TRUE(untilTrue([] { return results.size() == 2; }));
    EXPECT_TRUE(results.last());
    EXPECT_TRUE(zoe->invited());
    EXPECT_TRUE(Invitations::wasInvited("41799999999"));

    DialogManager::showPin({});
    // The news arrives while a PIN is being typed. It has to wait, and shows only after that
    // dialog has closed.
    WSClient::S_USER_CREATED.invoke("41799999999", "zoe99");
    EXPECT_EQ(dialogName, "ScreenSetPinDialog") << "it would be gone, with what was typed into it";
    DialogManager::closeDialog();
    ASSERT_TRUE(untilTrue([] { return dialogName == "ScreenNotificationDialog"; }));
    EXPECT_EQ(dialog->title, "Zoe");
    // Once the friend has joined, the invitation is forgotten.
    EXPECT_FALSE(Invitations::wasInvited("41799999999"));
}

TEST_F(PhonebookManagerTest, whoUsesTheAppAlreadyNeedsNoInvitation)
{
    server.tell("expect belongs to a user");
    load();
    dialog = nullptr;
    static int failures;
    failures = 0;
    PhonebookManager::S_USER_INVITED.add(
        +[](const PhonebookManager::Invitation& invitation) { failures += !invitation.success; });
    // Invited by number alone, without an entry. The failure is reported by the signal, and no
    // dialog is shown.
    PhonebookManager::invite(nullptr, "41790002001", false);
    ASSERT_TRUE(untilTrue([] { return failures == 1; }));
    EXPECT_EQ(dialog, nullptr);
}

TEST(InvitationsTest, theWordsArriveWhole)
{
    const QString address = Invitations::messageTo("41790000001", "https://example.org/?a=1&b=2");
    EXPECT_TRUE(address.startsWith("sms:+41790000001?body=")) << address.toStdString();
    // The link's own ?, = and & must be escaped; a bare & would end the body of the message there.
    EXPECT_TRUE(address.endsWith("https%3A%2F%2Fexample.org%2F%3Fa%3D1%26b%3D2")) << address.toStdString();
}
