#pragma once

#include "platform/Node.h"

class Pixels;

// Shows a bitmap; many pictures may share one. Without a bitmap, or with a freed one, it draws nothing.
class Picture : public Node {
public:
    explicit Picture(std::shared_ptr<Pixels> bitmap = nullptr, bool smooth = false);

    const std::shared_ptr<Pixels>& bitmap() const { return m_bitmap; }
    // Keeps place and scale.
    void setBitmap(const std::shared_ptr<Pixels>& bitmap);
    bool smooth() const { return m_smooth; }

    QRectF contentBox() const override;
    void paint(Canvas& canvas) const override;
    quint64 contentVersion() const override;

protected:
    bool standsAlone() const override { return false; }

private:
    std::shared_ptr<Pixels> m_bitmap;
    bool m_smooth;
};
