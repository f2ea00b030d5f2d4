#pragma once

#include "platform/media/PictureFeed.h"

#include <QImage>

#include <atomic>

struct ViewedPicture {
    QImage image {};
    int quarters = 0; // turned by that many right angles, clockwise
    QSize size {}; // of the picture itself
};

// Makes images of live pictures, as large and as turned as they are shown. But for its making it lives on the picture
// thread.
class PictureView {
public:
    explicit PictureView(std::shared_ptr<PictureFeed> pictures);

    using OnImage = std::function<void(const ViewedPicture& picture, const PictureView* view)>;
    void start(const OnImage& onImage);
    void stop();

    // From the app's thread, for each image that it got: only then the next one comes.
    void setWanted(QSize size, int quarters); // the size is that before the turn

private:
    void take(const LivePicture& picture);

    std::shared_ptr<PictureFeed> m_pictures;
    OnImage m_onImage {};
    std::atomic<int> m_width = 0;
    std::atomic<int> m_height = 0;
    std::atomic<int> m_quarters = 0;
    std::atomic<bool> m_waits = false; // for the app
};
