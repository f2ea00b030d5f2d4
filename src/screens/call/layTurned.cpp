/*
 * Scales a live picture to the wanted width on the screen, then turns it and shifts it back to the
 * origin.
 */
#include "screens/call/layTurned.h"

#include "platform/LiveVideo.h"

double layTurned(LiveVideo& video, QSizeF picture, int turn, double width)
{
    if (picture.isEmpty()) {
        video.setBox({0, 0});
        return 0;
    }
    const bool isUpright = turn == 0;
    // Turned, the picture's height spans the width: 640 x 480 at width 240 gives a box of 320 x
    // 240, and 320 is returned.
    const double scale = width / (isUpright ? picture.width() : picture.height());
    const QSizeF box = picture * scale;
    video.setBox(box);
    video.setRotation(isUpright ? 0 : turn == -90 ? -90 : 90);
    video.setPosition(isUpright || turn == -90 ? 0 : box.height(), turn == -90 ? box.width() : 0);
    return isUpright ? box.height() : box.width();
}
