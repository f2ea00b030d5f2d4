#pragma once

#include "platform/media/PictureFeed.h"

#include <QImage>

#include <atomic>

// Makes images of live pictures, in the size in which they are shown. But for its making it lives on the picture
// thread.
class PictureView {
public:
    explicit PictureView(std::shared_ptr<PictureFeed> pictures);

    using OnImage = std::function<void(const QImage& image, const QSize& pictureSize, const PictureView* view)>;
    void start(const OnImage& onImage);
    void stop();

    // From the app's thread, for each image that it got: only then the next one comes.
    void setWanted(QSize size);

private:
    void take(const LivePicture& picture);

    std::shared_ptr<PictureFeed> m_pictures;
    OnImage m_onImage {};
    std::atomic<int> m_width = 0;
    std::atomic<int> m_height = 0;
    std::atomic<bool> m_waits = false; // for the app
};
