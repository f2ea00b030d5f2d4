/*
 * Searches a node and everything below it, depth first, for a Preloader that is shown.
 */
#include "support/spins.h"

#include "gui/components/Preloader.h"

bool spins(const Node& node)
{
    const auto* spinner = dynamic_cast<const Preloader*>(&node);
    if (spinner && spinner->isShown())
        return true;
    const auto* group = dynamic_cast<const Sprite*>(&node);
    // For a node that is no Sprite group is null, and the loop doesn't begin.
    for (int i = 0; group && i < group->childCount(); ++i)
        if (spins(*group->childAt(i)))
            return true;
    return false;
}
