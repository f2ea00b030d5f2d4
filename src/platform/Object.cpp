/*
 * Numbers objects and collects the ended ones until freeEnded() deletes them.
 */
#include "platform/Object.h"

#include <vector>

namespace {
quint64 lastId = 0;

std::vector<Object*>& ended()
{
    static auto* list = new std::vector<Object*>;
    return *list;
}
}

Object::Object()
    : m_id(++lastId)
{
}

void Object::end(Object* object)
{
    ++s_ends;
    ended().push_back(object);
}

void Object::freeEnded()
{
    while (!ended().empty()) {
        std::vector<Object*> now;
        // Swapped out first, since a destructor may end further objects and grow the list during
        // the loop.
        now.swap(ended());
        for (Object* object : now)
            delete object;
    }
}
