#pragma once

#include "base/scheduler.h"

#include <functional>
#include <memory>
#include <ranges>
#include <vector>

// All single instances together, so that whoever ends a class session needs no list of them. Those that were
// put together last go first.
class SingleInstances
{
public:
    static void destroy() { forEach(&Kind::destroy); }
    static void reset() { forEach(&Kind::reset); }

protected:
    struct Kind
    {
        void (*destroy)();
        void (*reset)();
        bool operator==(const Kind&) const = default;
    };
    static std::vector<Kind>& kinds()
    {
        static std::vector<Kind> kinds;
        return kinds;
    }

private:
    static void forEach(void (*Kind::*act)())
    {
        const auto all = kinds(); // who goes may strike himself off
        for (const Kind& kind : std::views::reverse(all))
            (kind.*act)();
    }
};

// The one instance of T in a class session. destroy() forgets it at once, so that the next get() makes a new
// one, and frees it only when the running event has returned: the event that ends a class tears down the very
// object that raises it. Nobody keeps a pointer to it beyond the running event.
template <class T>
class SingleInstance : public SingleInstances
{
public:
    using Maker = std::function<std::unique_ptr<T>()>;

    // Said once by the code that puts the program together, before the first get().
    static void use(Scheduler& scheduler, Maker maker)
    {
        if (!slot().scheduler)
            kinds().push_back({&destroy, &reset});
        slot().scheduler = &scheduler;
        slot().maker = std::move(maker);
    }
    static T& get()
    {
        if (!slot().instance)
            slot().instance = slot().maker();
        return *slot().instance;
    }
    static bool exists() { return slot().instance != nullptr; }
    static void destroy()
    {
        if (const auto old = std::shared_ptr<T>(std::move(slot().instance))) {
            slot().leaving.push_back(old);
            slot().scheduler->post([gone = std::weak_ptr(old)] { std::erase(slot().leaving, gone.lock()); });
        }
    }
    // For the end of the program and of each test, when no event is running. Frees what destroy() left for
    // later too, while all that it uses still stands.
    static void reset()
    {
        slot() = {};
        std::erase(kinds(), Kind{&destroy, &reset});
    }

private:
    struct Slot
    {
        std::unique_ptr<T> instance;
        std::vector<std::shared_ptr<T>> leaving;
        Maker maker;
        Scheduler* scheduler = nullptr;
    };
    static Slot& slot()
    {
        static Slot slot;
        return slot;
    }
};
