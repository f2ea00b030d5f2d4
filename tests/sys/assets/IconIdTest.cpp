/*
 * Draws the picture of each id from 1 to the last one and checks that something is visible and
 * that the name leads back to the id. Unknown names must give None.
 */
#include "sys/assets/IconId.h"

#include <QImage>
#include <QPainter>
#include <QSvgRenderer>
#include <gtest/gtest.h>

namespace {
QImage drawn(const QString& file)
{
    if (!file.endsWith(QLatin1String(".svg")))
        return QImage(file);
    QSvgRenderer drawing(file);
    // The empty image returned for a broken drawing has no pixels, so isBlank() reports it as
    // blank.
    if (!drawing.isValid())
        return {};
    QImage image(48, 48, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    drawing.render(&painter);
    return image;
}

bool isBlank(const QImage& image)
{
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (image.pixelColor(x, y).alpha())
                return false;
    return true;
}
}

TEST(IconIdTest, everyPictureIsCompiledInAndShowsSomething)
{
    // CHAT_BACK_THUMB_15 ends the loop, so an id placed after it would not be checked.
    for (int i = 1; i <= int(IconId::CHAT_BACK_THUMB_15); ++i) {
        const IconId id = IconId(i);
        EXPECT_FALSE(isBlank(drawn(iconFile(id)))) << iconName(id).toStdString();
        EXPECT_EQ(iconByName(iconName(id)), id);
    }
}

TEST(IconIdTest, unknownNamesShowNothing)
{
    EXPECT_EQ(iconByName(u"FlagXYZ"), IconId::None);
    EXPECT_EQ(iconByName(u""), IconId::None);
    EXPECT_EQ(iconByName(u"flagEUR"), IconId::None);
    EXPECT_EQ(iconFile(IconId::None), QString());
}
