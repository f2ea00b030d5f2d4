#pragma once

#include "platform/media/MediaLibrary.h"
#include "platform/media/PictureFeed.h"

#include <atomic>

// Decodes what comes over the network for all who show it.
class PictureReceiver : public std::enable_shared_from_this<PictureReceiver> {
public:
    explicit PictureReceiver(std::shared_ptr<PictureFeed> pictures);

    struct Packet {
        bool isHead = false;
        bool isKey = false;
        QByteArray bytes {};
    };
    // From the sound thread, which brings them. When too many wait, they are left out until the next key picture.
    void take(const Packet& packet);
    std::function<void()> onSize {}; // the pictures have another size now; set before the first

private:
    void decode(const Packet& packet);

    std::shared_ptr<PictureFeed> m_pictures;
    std::unique_ptr<LivePictureDecoder> m_decoder {};
    QSize m_size {};
    std::atomic<int> m_waiting = 0;
    bool m_skips = true; // the sound thread's
};
