/*
 * Shows a phone call as a menu whose title holds the caller and the state. Each new state replaces
 * the menu before it, and the user's choice leaves through onDeed.
 */
#include "platform/simulator/PhoneCall.h"

#include "platform/simulator/PhoneMenu.h"

namespace {
// Indexed by Deed, so the order has to match that enum's.
constexpr const char* waysOut[] = {"Hang up", "Refuse", "", "Hang up"};
}

void PhoneCall::ring(const QString& name, bool isOutgoing)
{
    m_name = name;
    show(isOutgoing ? "ringing" : "calls", !isOutgoing, isOutgoing ? Cancel : Refuse);
}

void PhoneCall::talk(bool isConnected) { show(isConnected ? "connected" : "connecting", false, HangUp); }

void PhoneCall::close()
{
    // The view may be gone already; then there is nothing to close.
    if (const auto view = m_view.lock())
        view->removeFromParent();
}

void PhoneCall::show(const QString& state, bool canAccept, Deed wayOut)
{
    close();
    PhoneMenu::Menu menu {.title = m_name + ": " + state, .wayOut = waysOut[wayOut]};
    if (canAccept)
        menu.rows = {{"Answer"}};
    menu.answer = [self = shared(this), wayOut](int row) {
        // Whatever the app does about it, the call can be ended.
        if (row != PhoneMenu::none)
            self->talk(false);
        // Told after talk(), so that an app which closes the call in its handler closes the new
        // menu too.
        self->onDeed(row == PhoneMenu::none ? wayOut : Accept);
    };
    m_view = PhoneMenu::open(menu);
}
