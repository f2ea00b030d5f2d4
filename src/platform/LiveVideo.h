#pragma once

#include "platform/Node.h"

#include <QSize>

class PictureFeed;
class PictureView;
class Pixels;
struct ViewedPicture;

// Shows live pictures, stretched to its box: those of a Camera or of a LiveStream. Without any it shows nothing.
class LiveVideo : public Node {
public:
    explicit LiveVideo(QSizeF box = {});
    ~LiveVideo() override;

    void show(const std::shared_ptr<PictureFeed>& pictures); // null = nothing more
    void setBox(QSizeF box);
    QSizeF box() const { return m_box; }
    // Of the pictures that come; empty before the first.
    QSize pictureSize() const { return m_pictureSize; }

    QRectF contentBox() const override { return {{}, m_box}; }
    void paint(Canvas& canvas) const override;
    quint64 contentVersion() const override { return m_version; }

private:
    void change();
    void takePicture(const ViewedPicture& picture, const PictureView* view);

    QSizeF m_box;
    QSize m_pictureSize {};
    std::shared_ptr<PictureFeed> m_pictures {};
    std::shared_ptr<PictureView> m_view {};
    std::shared_ptr<Pixels> m_shown {};
    int m_quarters = 0; // by which it is turned already
    quint64 m_version = 0;
};
