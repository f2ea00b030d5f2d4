#pragma once

#include "platform/Sprite.h"

// Stacks the objects of a container from top to bottom or from left to right.
class Layout : public Object {
public:
    static constexpr const char* UP_DOWN = "upDown";
    static constexpr const char* LEFT_RIGHT = "leftDown";

    // Across the stacking direction.
    enum Alignment { ALIGN_LEFT_OR_TOP, ALIGN_CENTER, ALIGN_RIGHT_OR_BOTTOM };

    explicit Layout(const std::shared_ptr<Sprite>& container, const QString& type = QString::fromLatin1(UP_DOWN),
        int spacing = 0, Alignment alignment = ALIGN_LEFT_OR_TOP);

    // Nothing moves before update(), unless `calculate` is set.
    void add(const std::shared_ptr<Node>& object, bool calculate = false);
    void remove(const std::shared_ptr<Node>& object, bool calculate = false);
    bool getIsContain(const std::shared_ptr<Node>& object) const;
    void update();

    int x() const { return m_x; }
    int y() const { return m_y; }
    void setX(int x);
    void setY(int y);
    // From the container's origin.
    int width() const { return m_width; }
    int height() const { return m_height; }

    void dispose() { m_objects.clear(); }

private:
    std::shared_ptr<Sprite> m_container;
    QString m_type;
    int m_spacing;
    Alignment m_alignment;
    int m_x = 0;
    int m_y = 0;
    int m_width = 0;
    int m_height = 0;
    std::vector<std::shared_ptr<Node>> m_objects {};
};
