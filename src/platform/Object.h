#pragma once

#include <QtGlobal>
#include <memory>
#include <utility>

template <class T, class... Args> std::shared_ptr<T> make(Args&&... args);

// The base of what has callbacks, children or a life cycle. What nobody holds any more is freed at the end of
// the tick, so that no code ever runs in a freed object.
class Object : public std::enable_shared_from_this<Object> {
public:
    virtual ~Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Never given twice, so that a new object at a dead one's address is not taken for it.
    quint64 objectId() const { return m_id; }

    // Null once nobody holds the object any more.
    template <class T> static std::shared_ptr<T> shared(T* object)
    {
        return object ? std::dynamic_pointer_cast<T>(object->Object::weak_from_this().lock()) : nullptr;
    }

    // Frees what has ended, also what ends by that; the tick calls it last.
    static void freeEnded();
    // How many have ended until now: while it stays the same, every weak pointer is as it was.
    static quint64 endCount() { return s_ends; }

protected:
    Object();

    // Runs once, right after the constructor: binds, adds children, subscribes, calls hooks of subclasses.
    virtual void construct() {}

    static void operator delete(void* memory) { ::operator delete(memory); }

private:
    template <class T, class... Args> friend std::shared_ptr<T> make(Args&&... args);

    static void* operator new(std::size_t size) { return ::operator new(size); }
    static void end(Object* object);

    static inline quint64 s_ends = 0;
    quint64 m_id;
};

template <class T, class... Args> std::shared_ptr<T> make(Args&&... args)
{
    std::shared_ptr<T> object(new T(std::forward<Args>(args)...), [](T* ended) { Object::end(ended); });
    static_cast<Object&>(*object).construct();
    return object;
}
