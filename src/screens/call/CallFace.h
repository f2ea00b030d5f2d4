#pragma once

#include "platform/Picture.h"
#include "sys/assets/IconId.h"
#include "sys/imageManager/ImageUse.h"

// The other party's round picture.
class CallFace : public Picture {
public:
    CallFace()
        : Picture(nullptr, true)
    {
    }

    // Without an address the empty face. While a picture loads, and if it never comes, it is as it was. Without room,
    // a diameter below 1, there is none.
    void load(const QString& url, int diameter);
    void showIcon(IconId icon, int diameter);
    void dispose();

private:
    void onLoaded(const QString& url, ImageUse& image, bool success);

    QString m_url {};
    int m_diameter = 0;
};
