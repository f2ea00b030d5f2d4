/*
 * Keeps a list of objects beside the container's own children and places them one after another in
 * the order they were added. Adding and removing change the list at once, while positions and size
 * change only in update.
 */
#include "gui/components/Layout.h"

#include "utils/Convert.h"

#include <algorithm>

Layout::Layout(const std::shared_ptr<Sprite>& container, const QString& type, int spacing, Alignment alignment)
    : m_container(container)
    , m_type(type)
    , m_spacing(spacing)
    , m_alignment(alignment)
{
}

void Layout::add(const std::shared_ptr<Node>& object, bool calculate)
{
    m_container->addChild(object);
    m_objects.push_back(object);
    if (calculate)
        update();
}

void Layout::remove(const std::shared_ptr<Node>& object, bool calculate)
{
    // An object that has moved to another parent is left there, but still leaves the list below.
    if (object && object->parent() == m_container)
        m_container->removeChild(object);
    const auto found = std::find(m_objects.begin(), m_objects.end(), object);
    if (found != m_objects.end())
        m_objects.erase(found);
    if (calculate)
        update();
}

bool Layout::getIsContain(const std::shared_ptr<Node>& object) const
{
    return std::find(m_objects.begin(), m_objects.end(), object) != m_objects.end();
}

void Layout::setX(int x)
{
    m_x = x;
    update();
}

void Layout::setY(int y)
{
    m_y = y;
    update();
}

void Layout::update()
{
    const bool isDown = m_type == QLatin1String(UP_DOWN);
    m_width = m_height = 0;
    // With no objects or an unknown type the size is 0 and nothing moves.
    if (m_objects.empty() || (!isDown && m_type != QLatin1String(LEFT_RIGHT)))
        return;

    // Along the stacking direction, and across it.
    const auto across = [isDown](const Node& object) { return isDown ? object.width() : object.height(); };
    double widest = 0;
    int along = isDown ? m_y : m_x;
    std::vector<int> places;
    // The first pass collects places and the largest extent across, which alignment needs before
    // anything is set. From y 10 with spacing 5, heights of 20 and 30 give places 10 and 35 and
    // end at 70; less the last spacing, the height is 65, start included.
    for (const auto& object : m_objects) {
        places.push_back(along);
        along = int(along + (isDown ? object->height() : object->width()) + m_spacing);
        widest = std::max(widest, across(*object));
    }
    (isDown ? m_height : m_width) = along - m_spacing;
    (isDown ? m_width : m_height) = int(widest);

    for (std::size_t i = 0; i < m_objects.size(); ++i) {
        Node& object = *m_objects[i];
        const double rest = int(widest) - across(object);
        // The alignment's value 0, 1 or 2 counts halves of the free room: a rest of 30 gives 0, 15
        // or 30.
        const double aside = Convert::roundHalfUp(rest * int(m_alignment) / 2);
        object.setPosition(isDown ? m_x + aside : places[i], isDown ? places[i] : m_y + aside);
    }
}
