/*
 * Blurs a bitmap in place with running means, first along each row, then along each column, once
 * per quality step. The cost per pixel does not grow with the radius.
 */
#include "platform/Blur.h"

#include "platform/Pixels.h"

#include <QImage>

#include <algorithm>
#include <array>

namespace {
// A row has step 1, a column the stride, so one function serves both.
struct Line {
    QRgb* first;
    int count;
    int step;
};

void soften(const Line& line, int radius)
{
    std::vector<QRgb> before(line.count);
    for (int i = 0; i < line.count; ++i)
        before[i] = line.first[i * line.step];

    std::array<int, 4> sums {};
    const auto count = [&](int i, int sign) {
        const QRgb pixel = before[std::clamp(i, 0, line.count - 1)];
        for (int channel = 0; channel < 4; ++channel)
            sums[channel] += sign * int(pixel >> 8 * channel & 0xFF);
    };
    // Places beyond the ends repeat the edge pixel. With radius 1, the values 90, 0, 0 start with
    // the sum 180 and become 60, 30, 0.
    for (int i = -radius; i <= radius; ++i)
        count(i, 1);
    for (int i = 0; i < line.count; ++i) {
        QRgb mean = 0;
        for (int channel = 0; channel < 4; ++channel)
            mean |= QRgb(sums[channel] / (2 * radius + 1)) << 8 * channel;
        line.first[i * line.step] = mean;
        count(i + radius + 1, 1);
        count(i - radius, -1);
    }
}
}

void Blur::apply(Pixels& bitmap, int side, int quality)
{
    if (bitmap.isFree() || side < 2)
        return;
    QImage& image = bitmap.edit();
    auto* pixels = reinterpret_cast<QRgb*>(image.bits());
    const int stride = int(image.bytesPerLine() / 4);
    for (int pass = 0; pass < quality; ++pass) {
        // Halving rounds down: sides 4 and 5 both average 5 pixels.
        for (int y = 0; y < image.height(); ++y)
            soften({pixels + y * stride, image.width(), 1}, side / 2);
        for (int x = 0; x < image.width(); ++x)
            soften({pixels + x, image.height(), stride}, side / 2);
    }
}
