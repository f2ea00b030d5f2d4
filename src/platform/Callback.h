#pragma once

#include "platform/Object.h"

#include <functional>
#include <memory>
#include <tuple>
#include <type_traits>

// Two kinds of function value serve the whole app.
//
// Callback: weak, comparable, called many times (signals, taps, frames, tweens, delayed calls).
//     button->setTap(bind<&LoginScreen::onNext>(this));
//     Loop::add(&StatManager::onFrame);
//     m_step = bound(this, [this](double part) { ... });       // keep it, to remove it again
// Answer: strong, spent by its call (replies, pictures, dialogs); it keeps its caller until it comes.
//     PHP::auth_serverTime(answerTo<&Clock::onTime>(this));
//     Store::load("screen", [](const QString& value) { ... });
//
// Whoever is called may take fewer arguments than are offered.

namespace callback {

template <class Function, class Tuple, std::size_t... I> constexpr bool takes(std::index_sequence<I...>)
{
    return std::is_invocable_v<Function, std::tuple_element_t<I, Tuple>...>;
}

template <std::size_t N, class Function, class Tuple> void callWithFirst(Function& function, Tuple& args)
{
    using Indexes = std::make_index_sequence<N>;
    if constexpr (takes<Function&, Tuple>(Indexes {})) {
        [&]<std::size_t... I>(std::index_sequence<I...>)
        {
            static_cast<void>(
                std::invoke(function, std::forward<std::tuple_element_t<I, Tuple>>(std::get<I>(args))...));
        }
        (Indexes {});
    } else {
        static_assert(N > 0, "the function takes other arguments than are offered");
        if constexpr (N > 0)
            callWithFirst<N - 1>(function, args);
    }
}

template <class Function, class... Args> void call(Function& function, Args&&... args)
{
    std::tuple<Args&&...> all(std::forward<Args>(args)...);
    callWithFirst<sizeof...(Args)>(function, all);
}

// One address for each method: pointers to members do not compare reliably.
template <auto method> inline char methodTag = 0;

quint64 nextHandle();

template <auto method, class T> struct Bound {
    T* owner;
    template <class... Args> void operator()(Args&&... args) const
    {
        auto function =
            [object = owner]<class... A>(A && ... a) requires std::is_invocable_v<decltype(method), T*, A...>
        {
            std::invoke(method, object, std::forward<A>(a)...);
        };
        call(function, std::forward<Args>(args)...);
    }
};

template <class Function> struct Owned {
    Object* owner;
    quint64 handle;
    Function function;
};

}

template <auto method, class T> callback::Bound<method, T> bind(T* owner) { return {owner}; }

// For a lambda: each call makes a new identity.
template <class Function> callback::Owned<Function> bound(Object* owner, Function function)
{
    return {owner, callback::nextHandle(), std::move(function)};
}

template <class... Args> class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class Result, class... Taken>
    Callback(Result (*function)(Taken...))
        : m_key {0, reinterpret_cast<quintptr>(function)}
        , m_target(std::shared_ptr<void> {}, reinterpret_cast<void*>(function))
    {
        if (function)
            m_call = [](void* target, const Args&... args) {
                auto* const own = reinterpret_cast<Result (*)(Taken...)>(target);
                callback::call(own, args...);
            };
    }

    template <auto method, class T>
    Callback(callback::Bound<method, T> bound)
        : m_key {bound.owner->objectId(), reinterpret_cast<quintptr>(&callback::methodTag<method>)}
        , m_owner(static_cast<Object*>(bound.owner)->weak_from_this())
        , m_target(std::shared_ptr<void> {}, bound.owner)
        , m_call(
              [](void* target, const Args&... args) { callback::Bound<method, T> {static_cast<T*>(target)}(args...); })
    {
    }

    template <class Function>
    Callback(callback::Owned<Function> owned)
        : m_key {owned.owner->objectId(), static_cast<quintptr>(owned.handle)}
        , m_owner(owned.owner->weak_from_this())
        , m_target(std::make_shared<Function>(std::move(owned.function)))
        , m_call([](void* target, const Args&... args) { callback::call(*static_cast<Function*>(target), args...); })
    {
    }

    // Does nothing when the owner has ended.
    void operator()(const Args&... args) const
    {
        if (!alive())
            return;
        // The call may replace this very callback.
        const auto target = m_target;
        m_call(target.get(), args...);
    }

    explicit operator bool() const { return alive(); }
    bool alive() const { return m_call && (m_key.owner == 0 || !m_owner.expired()); }
    bool operator==(const Callback& other) const { return m_key == other.m_key; }

private:
    struct Key {
        quint64 owner = 0;
        quintptr method = 0;
        bool operator==(const Key&) const = default;
    };

    Key m_key {};
    std::weak_ptr<Object> m_owner {};
    // Holds a lambda, and only points to a method's owner or a function: copies and calls of those count nothing.
    std::shared_ptr<void> m_target {};
    void (*m_call)(void* target, const Args&... args) = nullptr;
};

template <class... Args> class Answer {
public:
    Answer() = default;
    Answer(std::nullptr_t) {}

    template <class Function>
    requires(!std::is_same_v<std::decay_t<Function>, Answer> && !std::is_same_v<std::decay_t<Function>, std::nullptr_t>)
        Answer(Function function)
        : m_function(
            std::make_shared<std::function<void(Args...)>>([function = std::move(function)](Args... args) mutable {
                callback::call(function, std::forward<Args>(args)...);
            }))
    {
    }

    // Copies share one call: the first spends them all.
    void operator()(Args... args) const
    {
        if (!*this)
            return;
        const auto function = std::exchange(*m_function, nullptr);
        function(std::forward<Args>(args)...);
    }

    explicit operator bool() const { return m_function && *m_function; }

private:
    std::shared_ptr<std::function<void(Args...)>> m_function {};
};

template <auto method, class T> auto answerTo(T* owner)
{
    return [ keep = Object::shared(owner), call = bind<method>(owner) ]<class... Args>(Args && ... args) requires(true)
    {
        call(std::forward<Args>(args)...);
    };
}
