#pragma once

#include "platform/media/MediaLibrary.h"
#include "platform/media/PictureFeed.h"

#include <atomic>

// Encodes what a camera sees. But for its making it lives on the picture thread.
class PictureSender {
public:
    PictureSender(std::shared_ptr<PictureFeed> camera, const PictureEncoder::Order& order);

    using Send = std::function<void(const PictureEncoder::Packet&)>;
    void start(const Send& send);
    void stop();

    std::atomic<bool> isLate = false; // the network is; pictures are left out until it is not

private:
    void take(const LivePicture& picture);

    std::shared_ptr<PictureFeed> m_camera;
    PictureEncoder::Order m_order; // its size follows the pictures
    Send m_send {};
    std::unique_ptr<PictureEncoder> m_encoder {};
};
