#pragma once

#include "platform/Sprite.h"

// The base of view components: a view of its own, and an end.
class MobileClip : public Object {
public:
    const std::shared_ptr<Sprite>& view() const { return _view; }
    bool isDisposed() const { return _isDisposed; }
    // Components release their own things and call this.
    virtual void dispose();

protected:
    std::shared_ptr<Sprite> _view {};
    bool _isDisposed = false;
};
