#pragma once

#include "platform/Callback.h"

#include <QString>

class PhoneMenu;

// The phone's own view of a call, from the ringing to the end of the talk.
class PhoneCall : public Object {
public:
    // What the user does in it.
    enum Deed { Cancel, Refuse, Accept, HangUp };
    Callback<Deed> onDeed {};

    void ring(const QString& name, bool isOutgoing);
    void talk(bool isConnected);
    void close();

private:
    void show(const QString& state, bool canAccept, Deed wayOut);

    QString m_name {};
    std::weak_ptr<PhoneMenu> m_view {};
};
