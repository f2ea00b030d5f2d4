#pragma once

#include "platform/TextLines.h"

// Reads a text with <font color size>, <b>, <i>, <u> and <br>; other tags are skipped.
struct MarkedText {
    MarkedText(const QString& html, const TextFormat& base);

    QString text {};
    std::vector<TextSpan> spans {};
};
