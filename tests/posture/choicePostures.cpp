/*
 * Brings up menus, searches and a choice of several people, one posture to a row of the table, for
 * PostureTest to look at. A row holds a function that gets the phone and leads it there by touch,
 * from a chat, a tab or a screen opened directly. findContact(), findChannel() and findNumber()
 * make such functions from the words to be typed, so one way serves both a hit and a miss.
 */
#include "Posture.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/screen/TitledScreenData.h"

// What opens in a screen: menus, searches, several people at once.
namespace {
using Open = std::function<void(Phone&)>;
// openTab() is given the number, 2 for Contacts, so the order matters.
enum Tab { Chats, Channels, Contacts, Payments, Settings };

void open(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data = make<ScreenData>())
{
    data->backScreen = &Screens::RootScreen;
    MobileGui::changeMainScreen(screen, data);
}

// --- Menus ---

// One that may still be changed.
void holdMessage(Phone& phone)
{
    const QString words = "Good morning";
    phone.openChat("u2005");
    const auto newest = [] {
        ChatManager::getCurrentChat()->message(); // deciphers it
        return ChatManager::getCurrentChat()->messageVO();
    };
    // Sent only if the newest is not already this one, so a second posture finds the message of
    // the first. The wait below also asks for a positive id, not just for the words.
    if (newest()->text() != words)
        ChatManager::sendMessage(words);
    EXPECT_TRUE(phone.untilTrue([&] { return newest()->text() == words && newest()->id() > 0; }));
    phone.rest();
    phone.hold(words);
}

void changeMessage(Phone& phone)
{
    holdMessage(phone);
    phone.tap(Lang::textEdit);
}

void forwardMessage(Phone& phone)
{
    holdMessage(phone);
    phone.tap(Lang::forwardMessage);
    phone.rest();
    phone.tap("Anna Keller");
}

void swipeChat(Phone& phone)
{
    const QPointF name = phone.centre("Anna Keller");
    // From three fingers right of the name to three left of it, six in all.
    const QPointF way(3 * Config::FINGER_SIZE(), 0);
    phone.drag(name + way, name - way, 500);
}

// --- Searches ---

void tapCorner(Phone& phone)
{
    // Half a finger from the right edge, at half the height of the top bar.
    phone.tap(phone.stage().width() - 0.5 * Config::FINGER_SIZE(),
        Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT() / 2.0);
    phone.rest();
}

Open findContact(const char* name)
{
    // The pointer is kept and read when the posture runs, so it has to be a literal or live as
    // long as the table.
    return [name](Phone& phone) {
        phone.openTab(Contacts);
        phone.tap(Lang::textAll);
        tapCorner(phone);
        phone.type(name);
    };
}

Open findChannel(const char* name)
{
    return [name](Phone& phone) {
        open(Screens::SearchChannelScreen);
        phone.rest();
        phone.tap(phone.stage().width() / 2, Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT() / 2.0);
        phone.rest();
        phone.type(name);
    };
}

// A number of a contact, or of nobody.
Open findNumber(const char* number)
{
    return [number](Phone& phone) {
        open(Screens::FindUserScreen);
        phone.rest();
        phone.tap(Lang::enterPhoneNumber);
        phone.rest();
        phone.type(number);
        // Left open, the keyboard could cover the button that is tapped next.
        Keyboard::close();
        phone.rest();
        phone.tap(Lang::BTN_CONTINUE);
    };
}

// --- Choices ---

void chooseSeveral(Phone& phone)
{
    open(Screens::SelectContactsScreen, make<TitledScreenData>(Lang::startChatWith));
    phone.rest();
    for (const char* name : {"Иван Петров", "Олена Шевченко"}) {
        phone.tap(name);
        phone.rest();
    }
}

const Posture rows[] = {
    {"messageMenu", &holdMessage},
    {"changedMessage", &changeMessage},
    {"swipedChat", &swipeChat,
        {{"can't be seen", "the menu ends when the phone is turned"}, {"stands at", "as above"}}},

    {"contactsFound", findContact("an")},
    {"nobodyFound", findContact("xyz")},
    {"channelsFound", findChannel("news")},
    {"noChannelFound", findChannel("xyz")},

    {"contactOfNumber", findNumber("41790002001"), {{"differs within", "the scroll bar goes once it was scrolled"}}},
    {"nobodyOfNumber", findNumber("41790009999")},

    {"severalPeople", &chooseSeveral},
    {"forwardedMessage", &forwardMessage, {{"lies half under", "messages scroll below the bar"}}},
};
}

INSTANTIATE_TEST_SUITE_P(choice, PostureTest, testing::ValuesIn(rows), &PostureTest::nameOf);
