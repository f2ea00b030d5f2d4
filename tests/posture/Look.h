#pragma once

#include "platform/simulator/TextFinder.h"

#include <QImage>
#include <QStringList>

// How a screen looks at rest.
class Look {
public:
    explicit Look(Stage& stage);

    // What differs from the look that it should have, in words; nothing when it is the same.
    QStringList differencesFrom(const Look& wanted) const;
    const QImage& picture() const { return m_picture; }
    const std::vector<TextFinder::Found>& texts() const { return m_texts; }

private:
    std::vector<TextFinder::Found> m_texts;
    QImage m_picture;
};

// "12, 30, 200 x 40"
QString placeOf(const QRectF& box);

// Without those about the time, which goes on meanwhile.
QStringList withoutTime(QStringList differences);
