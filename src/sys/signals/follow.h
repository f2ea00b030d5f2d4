#pragma once

// Adds the handler to the signal or takes it away, for lists of signals that are followed for a while.
template <class Signal, class Handler> void follow(Signal& signal, const Handler& handler, bool on)
{
    on ? signal.add(handler) : signal.remove(handler);
}
