#pragma once

#include "platform/Sprite.h"

#include <QSize>

// Full screen pictures of the current payments server, while there is nothing else to show.
class PaymentsBranding : public Sprite {
public:
    void draw(int width, int height);
    void clear();

private:
    QString m_server {};
    QSize m_size {};
};
