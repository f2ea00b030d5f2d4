#pragma once

#include "platform/Sprite.h"
#include "sys/theme/AppTheme.h"

#include <QString>

class ImageBitmapData;

struct InfoBox {
    QString text = QStringLiteral("info");
    Rgb backgroundColor = AppTheme::RED_MEDIUM;
    Rgb textColor = AppTheme::WHITE;
};

// What the text of an input lies on: the background, the frame and a small tag at the left.
class InputFrame : public Sprite {
public:
    explicit InputFrame(const std::shared_ptr<Node>& field);

    bool isRound = false;
    double corner; // twice the visible radius
    bool hasDownBorder = false; // a line along the bottom in place of a frame
    bool hasBorder = true;
    Rgb backgroundColor = AppTheme::WHITE;
    int backgroundAlpha = 1;

    // Returns how far the text makes room for the tag.
    double draw(int width);

    void setTag(const InfoBox& box);
    void removeTag();
    const std::shared_ptr<Sprite>& tag() const { return m_tag; } // null without one
    const QString& tagText() const { return m_box.text; }

    std::shared_ptr<Node> hit(QPointF own) override;

private:
    void drawBox(int width);
    double drawTag();

    std::shared_ptr<Node> m_field;
    InfoBox m_box {.text = {}};
    std::shared_ptr<Sprite> m_tag {};
    std::shared_ptr<ImageBitmapData> m_tagBitmap {};
};
