#pragma once

#include "platform/Callback.h"

#include <functional>

// Long work cut into one slice a frame, so that the display keeps its rhythm. It goes on when its caller has
// ended; who no longer wants the result drops it when it comes.
class FrameWork : public Object {
public:
    // The first slice comes with the next frame. `slice` tells whether there is more to do; `done` follows
    // the last one within the same frame.
    static void run(std::function<bool()> slice, std::function<void()> done);

protected:
    void construct() override;

private:
    template <class T, class... Args> friend std::shared_ptr<T> make(Args&&... args);
    FrameWork(std::function<bool()> slice, std::function<void()> done);

    void onFrame();
    std::shared_ptr<Object> end(); // what keeps it

    std::function<bool()> m_slice;
    std::function<void()> m_done;
    std::shared_ptr<Object> m_self {}; // until the work is done
};
