#pragma once

#include "platform/Picture.h"
#include "platform/Sprite.h"

#include <map>

// Holds several named bitmaps and shows one at a time.
class ImageFrames : public Sprite {
public:
    // Takes a snapshot, hidden until toFrame().
    void addFrame(const std::shared_ptr<Node>& object, const QString& name);
    void toFrame(const QString& name);
    const QString& currentFrame() const { return m_currentFrame; }

    // Null without such a frame, else shown from now on.
    std::shared_ptr<Picture> getBitmapByName(const QString& name);
    std::shared_ptr<Picture> getCurrentBitmap() { return getBitmapByName(m_currentFrame); }

    // Of the largest frame.
    double getWidth() const { return m_width * scaleX(); }
    double getHeight() const { return m_height * scaleY(); }

    void dispose();

private:
    std::map<QString, std::shared_ptr<Picture>> m_frames {};
    QString m_currentFrame {};
    double m_width = 0;
    double m_height = 0;
};
