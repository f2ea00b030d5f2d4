/*
 * Joins the device's link state and pings to the server into one online flag. A change of the link
 * sets it at once; with a link, a ping follows, whose reply corrects the flag and the clock
 * difference. isTold keeps repeated good replies from signalling again.
 */
#include "sys/connectionManager/NetworkManager.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Reachability.h"
#include "sys/php/PHP.h"
#include "utils/Convert.h"

#include <cmath>
#include <limits>

namespace {
constexpr double retrySeconds = 5;

struct State {
    bool online = false;
    bool isTold = false;
    double timeDifference = std::numeric_limits<double>::quiet_NaN();
};

State& state()
{
    static auto* one = new State;
    return *one;
}

bool isLinked()
{
    const bool isPhone = Config::PLATFORM_ANDROID() || Config::PLATFORM_APPLE();
    return !isPhone || Reachability::hasNetwork();
}

void ping();

void onServerTime(const PHPRespond& respond)
{
    // A reply that arrives after the link has gone must not set the flag again.
    if (!isLinked())
        return;
    if (respond.isNetworkError()) {
        // Cancelling first leaves one planned ping at most.
        Delayed::cancel(&ping);
        Delayed::seconds(retrySeconds, &ping);
    }
    if (respond.isUnreachable()) {
        state().online = state().isTold = false;
        return;
    }
    // An error of the server, or a page in its place, brings no time, but shows that there is a way to it.
    const double serverTime = respond.error ? std::nan("") : Convert::toNumber(respond.data);
    // Server 1000 and device 990500 ms give 1000 - 990 = 10 seconds ahead. Without a valid time
    // the former difference stays.
    if (!std::isnan(serverTime))
        state().timeDifference = serverTime - double(Clock::unixMilliseconds() / 1000);
    state().online = true;
    if (!std::exchange(state().isTold, true))
        NetworkManager::S_CONNECTION_CHANGED.invoke();
}

void ping()
{
    Delayed::cancel(&ping);
    PHP::call_ping(&onServerTime);
}

void onLinkChanged()
{
    state().online = isLinked();
    state().isTold = false;
    if (state().online) {
        ping();
        return;
    }
    Delayed::cancel(&ping);
    // Only the loss is told here; onServerTime tells the return.
    NetworkManager::S_CONNECTION_CHANGED.invoke();
}
}

void NetworkManager::init()
{
    Reachability::onChange().add(&onLinkChanged);
    onLinkChanged();
}

bool NetworkManager::isConnected() { return state().online; }

double NetworkManager::timeDifference() { return state().timeDifference; }
