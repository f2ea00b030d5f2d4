#pragma once

#include "platform/Node.h"

// Calls when a press on a view is still held on it one second later. Listens from the start; the view hears its
// release all the same.
class LongClick : public Object {
public:
    static constexpr double DELAY = 1;

    LongClick(const std::shared_ptr<Node>& view, const Callback<>& callback)
        : m_view(view)
        , m_callback(callback)
    {
    }

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override { activate(); }

private:
    void onDown();
    void onUp();
    void onLongTap();
    bool isPointerOnView() const;

    std::weak_ptr<Node> m_view;
    Callback<> m_callback;
};
