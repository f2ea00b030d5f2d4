#pragma once

#include "platform/TextLines.h"

// Reads a text with <font color size>, <b>, <i>, <u>, <br>, <p> and <li>; other tags are skipped.
struct MarkedText {
    MarkedText(const QString& html, const TextFormat& base);

    QString text {};
    std::vector<TextSpan> spans {};
};
