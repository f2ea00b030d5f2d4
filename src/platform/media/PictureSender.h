#pragma once

#include "platform/media/MediaLibrary.h"
#include "platform/media/PictureFeed.h"

#include <atomic>

// Encodes what a camera sees. But for its making it lives on the picture thread.
class PictureSender {
public:
    PictureSender(std::shared_ptr<PictureFeed> camera, const PictureEncoder::Order& order);

    // Both are called on the picture thread.
    struct Events {
        std::function<void(const PictureEncoder::Packet&)> onPicture {};
        std::function<void()> onLeftOut {}; // a picture, since the network is late: it is to be looked at again
    };
    void start(const Events& events);
    void stop();

    std::atomic<bool> isLate = false; // the network is, as the sound thread has seen it last

private:
    void take(const LivePicture& picture);

    std::shared_ptr<PictureFeed> m_camera;
    PictureEncoder::Order m_order; // its size follows the pictures
    Events m_events {};
    std::unique_ptr<PictureEncoder> m_encoder {};
};
