#pragma once

#include "platform/media/MediaDevices.h"

#include <map>

// Live pictures for all who want them. But for its making it lives on the picture thread.
class PictureFeed {
public:
    // `who` is any address; pictures come until he is taken off again.
    void attach(const void* who, const MediaDevices::OnPicture& onPicture) { m_listeners[who] = onPicture; }
    void detach(const void* who) { m_listeners.erase(who); }

    void pass(const LivePicture& picture) const
    {
        const auto listeners = m_listeners;
        for (const auto& [who, onPicture] : listeners)
            onPicture(picture);
    }

private:
    std::map<const void*, MediaDevices::OnPicture> m_listeners {};
};
