/*
 * Checks how ContactsManager keeps its list in step with the server's across loading, local
 * additions, reconnects and the app's return. Each test starts the manager with activate(), waits
 * for the first list or update, and then changes something on one side. The fixture counts update
 * signals, because a refresh that brings nothing new must not raise one.
 */
#include "sys/contactsManager/ContactsManager.h"

#include "Config.h"
#include "platform/Application.h"
#include "support/EngineTest.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"
#include "vo/users/ContactVO.h"

namespace {
class ContactsManagerTest : public EngineTest {
protected:
    ContactsManagerTest()
    {
        signIn();
        ContactsManager::S_CONTACTS_UPDATE.add(+[] { ++updates; });
    }

    static QStringList names()
    {
        QStringList names;
        for (const auto& contact : *ContactsManager::getContacts())
            names += contact->name();
        return names;
    }

    // Static because the handler added in the constructor is a plain function pointer and cannot
    // reach the fixture object.
    static inline int updates = 0;
};
}

TEST_F(ContactsManagerTest, theOwnNotesLeadTheList)
{
    ContactsManager::activate();
    ASSERT_TRUE(untilTrue([] { return ContactsManager::getContacts(); }));
    // A reference to the live list, not a copy, so the size checked at the end includes the
    // contact added in between.
    const auto& contacts = *ContactsManager::getContacts();
    EXPECT_EQ(contacts.size(), 13);
    EXPECT_EQ(contacts.front()->uid(), Config::NOTEBOOK_USER_UID());
    EXPECT_TRUE(contacts.front()->action());
    // Cyrillic names come first.
    EXPECT_EQ(names().mid(1, 3), QStringList({"Иван Петров", "Олена Шевченко", "Anna Keller"}));

    const auto known = contacts.back();
    // A contact whose uid is already listed changes nothing and raises no update, so the count
    // stays at the 1 from loading.
    ContactsManager::addMemoUser(make<ContactVO>(QJsonObject {{"uid", known->uid()}}));
    EXPECT_EQ(updates, 1);
    ContactsManager::addMemoUser(make<ContactVO>(QJsonObject {{"uid", "u2015"}, {"name", "Peter"}}));
    EXPECT_EQ(updates, 2);
    EXPECT_EQ(contacts.size(), 14);
}

TEST_F(ContactsManagerTest, anUnchangedListIsNoNews)
{
    ContactsManager::activate();
    ASSERT_TRUE(untilTrue([] { return updates == 1; }));
    const auto first = ContactsManager::getContacts()->at(1);
    server.tell("drop");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    ASSERT_TRUE(untilTrue([this] { return callsOf("contacts.get") == 2; }, 30));
    // A few frames let a mistaken update come through before the count is checked.
    frames(5);
    EXPECT_EQ(updates, 1);
    // The pointers are compared: an unchanged answer must leave the contact objects in place, not
    // build equal ones.
    EXPECT_EQ(ContactsManager::getContacts()->at(1), first);
}

TEST_F(ContactsManagerTest, whoIsAddedWhileTheListIsOnItsWayStays)
{
    // The answer is held back so that the addition falls between request and reply. The list
    // arriving later does not contain Peter and must not wipe him out.
    server.tell("hold contacts.get");
    ContactsManager::activate();
    ASSERT_TRUE(untilTrue([this] { return callsOf("contacts.get") == 1; }));
    ContactsManager::addMemoUser(make<ContactVO>(QJsonObject {{"uid", "u2015"}, {"name", "Peter"}}));
    server.tell("release");
    ASSERT_TRUE(untilTrue([] { return names().contains("Anna Keller"); }));
    EXPECT_TRUE(names().contains("Peter"));
}

// His other phone has taken the contact out again, so the server's list is the one that is known.
TEST_F(ContactsManagerTest, anUnchangedListTakesOutWhoWasAddedHere)
{
    ContactsManager::activate();
    ASSERT_TRUE(untilTrue([] { return updates == 1; }));
    ContactsManager::addMemoUser(make<ContactVO>(QJsonObject {{"uid", "u2015"}, {"name", "Peter"}}));
    server.tell("drop");
    ASSERT_TRUE(untilTrue([this] { return callsOf("contacts.get") == 2; }, 30));
    // The list had grown to 14 here. Although the server reports no change, it has to go back to
    // the 13 contacts the server knows.
    EXPECT_TRUE(untilTrue([] { return names().size() == 13; }));
}

TEST_F(ContactsManagerTest, whoWasAddedOnTheOtherPhoneIsThereWhenTheAppComesBack)
{
    ContactsManager::activate();
    ASSERT_TRUE(untilTrue([] { return updates == 1; }));
    ContactsManager::deactivate();
    // Goes straight to the server, past ContactsManager, as another device would. The list here
    // therefore still has 13 entries until activation makes it ask again.
    PHP::addUserToMemo(nullptr, "u2015", "Peter");
    ASSERT_TRUE(untilTrue([this] { return callsOf("memobook.addContact") == 1; }));
    EXPECT_EQ(names().size(), 13);
    Application::onActivate().call();
    EXPECT_TRUE(untilTrue([] { return names().size() == 14; }));
}
