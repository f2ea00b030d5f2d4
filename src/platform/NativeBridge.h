#pragma once

#include "platform/Listeners.h"

#include <QByteArray>
#include <QString>

#include <functional>
#include <variant>
#include <vector>

class Pixels;

// What the phone's own code takes and gives; std::monostate is nothing.
using NativeValue = std::variant<std::monostate, bool, double, QString, QByteArray, std::shared_ptr<Pixels>>;
using NativeArguments = std::vector<NativeValue>;

// What has happened on the phone's side, often the end of an earlier call.
struct StatusEvent {
    QString code {};
    QString level {}; // a plain value or JSON
    void stop() { stopped = true; } // later subscribers do not hear it
    bool stopped = false;
};

// The way to the phone's own code: calls by name, answered at once, and status events between frames.
class NativeBridge : public Object {
public:
    // Null when the phone has no code under this id.
    static std::shared_ptr<NativeBridge> open(const QString& id);

    virtual NativeValue call(const QString& name, const NativeArguments& arguments) = 0;
    Callback<StatusEvent&> onStatus {};

    // For the phone, or who plays it: what lies behind an id.
    using Maker = std::function<std::shared_ptr<NativeBridge>()>;
    static void provide(const QString& id, const Maker& maker);
};
