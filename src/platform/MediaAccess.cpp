/*
 * Relies on the hooks given to provide(): ask() answers within the call when the state is known,
 * and only an unknown one goes to the phone's own question.
 */
#include "platform/MediaAccess.h"

namespace {
MediaAccess::Phone& accessOfPhone()
{
    // Never deleted, so it can still be used while the program's statics are destroyed.
    static auto* phone = new MediaAccess::Phone;
    return *phone;
}
}

MediaAccess::State MediaAccess::state(Device device)
{
    return accessOfPhone().state ? accessOfPhone().state(device) : Granted;
}

void MediaAccess::ask(Device device, const Answer<State>& answer)
{
    const State now = state(device);
    if (now != Unknown)
        answer(now);
    else if (accessOfPhone().ask)
        accessOfPhone().ask(device, answer);
    else
        answer(Refused);
}

void MediaAccess::provide(const Phone& phone) { accessOfPhone() = phone; }
