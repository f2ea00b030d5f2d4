/*
 * Draws one emoji in the middle of a transparent square at the font's own size, then scales that
 * square smoothly to the side asked for.
 */
#include "platform/EmojiPixels.h"

#include <QFont>
#include <QFontMetricsF>
#include <QImage>
#include <QPainter>

std::shared_ptr<Pixels> emojiPixels(char32_t code, int side)
{
    // The size of the font's own bitmaps: scaled once, from them, a picture stays clear.
    constexpr int fontSize = 109;
    QFont font(QStringLiteral("Noto Color Emoji"));
    font.setPixelSize(fontSize);
    const QString text = QString::fromUcs4(&code, 1);
    const QFontMetricsF metrics(font);
    // A square of the larger measure has room for both, and scaling it to side x side keeps the
    // proportions.
    const int full = qCeil(qMax(metrics.horizontalAdvance(text), metrics.height()));

    QImage image(full, full, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setFont(font);
    painter.drawText(image.rect(), Qt::AlignCenter, text);
    painter.end();
    return make<Pixels>(image.scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}
