#pragma once

#include "platform/Object.h"

#include <functional>
#include <memory>
#include <tuple>

class QObject;
class QThread;

// Sound and pictures go on while the app is busy with a frame. Each has a thread of its own with an event loop; nothing
// of the app's is touched there but copies of values.
class MediaThread {
public:
    static MediaThread& sound(); // and the network that carries it
    static MediaThread& pictures();

    // In the order of asking.
    void run(std::function<void()> work);

    // In the app's thread, between frames.
    static void tellApp(std::function<void()> work);

    // A function for the other threads that calls the owner's method in the app's, as long as somebody holds him.
    template <auto method, class T> static auto tell(T* owner)
    {
        return [weak = std::weak_ptr<T>(Object::shared(owner))]<class... Args>(const Args&... args) {
            tellApp([weak, ... args = args] {
                if (const auto self = weak.lock())
                    std::invoke(method, self.get(), args...);
            });
        };
    }

    // What works there: it is freed there, whichever thread lets go of it last.
    template <class T, class... Args> std::shared_ptr<T> make(Args&&... args)
    {
        return std::shared_ptr<T>(new T(std::forward<Args>(args)...), [this](T* object) {
            if (isCurrent())
                delete object;
            else
                run([object] { delete object; });
        });
    }

private:
    explicit MediaThread(const char* name);
    bool isCurrent() const;
    void end();

    std::unique_ptr<QThread> m_thread;
    QObject* m_events; // lives there
};
