#pragma once

#include <QSize>

#include <algorithm>

// How high the picture at the head of a page is drawn: on one that is wider than high it leaves half of the page to
// what it belongs to. `above` is the space over it.
inline int headSide(int wanted, QSize page, int above = 0)
{
    return page.width() > page.height() ? std::clamp(page.height() / 2 - above, 1, wanted) : wanted;
}
