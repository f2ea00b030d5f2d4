#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

class ChatSystemMsgVO;
class ImageBitmapData;

// A picture, a video or a picture to be bought, as a square tile, with what the user can do about it.
class ChatMessageRendererImage : public ChatMessageRendererCard {
public:
    std::optional<AnimatedZoneVO> animatedZone() const override;
    bool isReadyToDisplay() const override { return m_isReady; }

protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;

private:
    using Bitmap = std::shared_ptr<ImageBitmapData>;
    enum class Shade { None, Dark };

    QRectF pictureBox() const; // in the frame
    void drawPicture(const Bitmap& picture, IconId placeholder, Shade shade = Shade::None);
    void drawVideo(const ChatSystemMsgVO& payload, const Bitmap& picture, bool isOwn);
    void drawUpload(double percent, quint32 step);
    struct Label {
        QString text {};
        Rgb ground = 0;
        double alpha = 0.5;
        const char* zone = nullptr; // what a tap on it means
    };
    void drawFailure(const Label& label);
    QRect addPill(const Label& label, QPoint place);
    void drawPuzzle(const ChatSystemMsgVO& payload, const Bitmap& picture);
    void drawPrice(const QString& price, bool isPaid);
    QPointF centred(double side) const { return QPoint(1, 1) * int((m_side - side) / 2); }

    int m_side = 0;
    bool m_hasPicture = false;
    bool m_isReady = false;
};
