#pragma once

#include "base/scheduler.h"

#include <functional>
#include <memory>
#include <vector>

// The one instance of T in a class session. destroy() forgets it at once, so that the next get() makes a new
// one, and frees it only when the running event has returned: the event that ends a class tears down the very
// object that raises it. Nobody keeps a pointer to it beyond the running event.
template <class T>
class SingleInstance
{
public:
    using Maker = std::function<std::unique_ptr<T>()>;

    // Said once by the code that puts the program together, before the first get().
    static void use(Scheduler& scheduler, Maker maker)
    {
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
    static void reset() { slot() = {}; }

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
