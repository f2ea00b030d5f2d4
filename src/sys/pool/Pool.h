#pragma once

#include "platform/Object.h"

#include <algorithm>
#include <vector>

// Keeps objects for the next one who needs the like. An item comes as its last owner left it; a disposed one is of
// no use to anybody and is dropped.
class Pool {
public:
    // T derives from Object and IPoolItem, has isDisposed(), and is made without arguments.
    template <class T> static std::shared_ptr<T> getItem()
    {
        static auto* stock = new std::vector<std::shared_ptr<T>>;
        std::erase_if(*stock, [](const std::shared_ptr<T>& item) { return item->isDisposed(); });
        const auto free = std::find_if(
            stock->rbegin(), stock->rend(), [](const std::shared_ptr<T>& item) { return !item->inUse(); });
        const std::shared_ptr<T> item = free == stock->rend() ? stock->emplace_back(make<T>()) : *free;
        item->setInUse(true);
        return item;
    }
};
