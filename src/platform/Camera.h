#pragma once

#include "platform/Callback.h"

#include <QSize>

class CameraFeed;
class PictureFeed;

// One of the device's cameras, on from its making to its end. Who shows or sends what it sees takes its pictures.
class Camera : public Object {
public:
    struct Setting {
        int index = 0; // 0 = back, 1 = front; one that is missing gives way to the usual one
        QSize size {}; // counts before the pace when it can't give both
        int framesPerSecond = 15;
        int quality = 95; // of what is sent, 0 to 100
        int keyPictureEvery = 75; // pictures
    };
    explicit Camera(const Setting& setting);

    const Setting& setting() const { return m_setting; }
    // What it really gives; what was wanted until the first picture has come.
    QSize size() const { return m_size; }
    Callback<> onSize {};
    // By how many degrees its pictures must be turned to stand upright.
    int turn() const { return turnOf(m_setting.index); }
    static int turnOf(int index);

    // How many the device has; known soon after the first one was made.
    static int count() { return s_count; }

    std::shared_ptr<PictureFeed> pictures() const;

protected:
    void construct() override;

private:
    void takeSize(QSize size);
    void takeCount(int count) { s_count = count; }

    static inline int s_count = 0;

    const Setting m_setting;
    QSize m_size;
    std::shared_ptr<CameraFeed> m_feed;
};
