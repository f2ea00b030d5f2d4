#pragma once

#include "sys/contentProvider/IImageData.h"
#include "sys/signals/Signal.h"

#include <vector>

// A list of pictures that comes later.
//
//     provider->setData(user);
//     provider->S_COMPLETE().add(...); // may come more than once, also within execute()
//     provider->S_ERROR().add(...);
//     provider->execute();
//     ... provider->dispose(); // once it has given what is needed
class IContentProvider : public Object {
public:
    using Images = std::vector<std::shared_ptr<IImageData>>;

    virtual void setData(const std::shared_ptr<Object>& data) = 0;
    virtual Signal<>& S_COMPLETE() = 0;
    virtual Signal<>& S_ERROR() = 0;
    virtual Images getResult() const = 0; // empty before there is any
    virtual void dispose() = 0;
    virtual void execute() = 0;
};
