#pragma once

#include "platform/TextField.h"

class QFont;

// Makes every font of the app, so that texts measure alike on every machine.
class Fonts {
public:
    static const QFont& of(const TextFormat& format);
};
