#pragma once

// What Pool hands out. The owner gives an item back by clearing inUse.
class IPoolItem {
public:
    virtual ~IPoolItem() = default;
    virtual bool inUse() const = 0;
    virtual void setInUse(bool inUse) = 0;
};
