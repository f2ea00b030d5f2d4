#pragma once

#include "platform/media/PictureFeed.h"

// What a camera sees. But for its making it lives on the picture thread.
class CameraFeed : public PictureFeed {
public:
    void open(const MediaDevices::CameraOrder& order, const std::function<void(QSize)>& onSize)
    {
        m_input = MediaDevices::all().camera(order, [this, onSize](const LivePicture& picture) {
            if (picture.size() != std::exchange(m_size, picture.size()))
                onSize(picture.size());
            pass(picture);
        });
    }

private:
    QSize m_size {};
    std::unique_ptr<MediaDevices::Input> m_input {};
};
