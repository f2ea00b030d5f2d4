#pragma once

#include "platform/Sprite.h"

#include <QStringList>

class Picture;

// A row of dots, one for each page, with the current one highlighted.
class PageSelector : public Sprite {
public:
    // A selectedSize of 1 makes the highlight as large as the other dots.
    explicit PageSelector(
        std::optional<Rgb> selectedColor = {}, std::optional<Rgb> backColor = {}, double selectedSize = 1.7);

    // Selects the first page.
    void setData(const QStringList& pages);
    void select(const QString& page);
    void dispose();

private:
    void onFaded();

    Rgb m_selectedColor;
    Rgb m_color;
    double m_selectedSize;
    QStringList m_pages {};
    int m_selectedIndex = 0;
    std::shared_ptr<Picture> m_highlight {};
};
