#pragma once

#include <QObject>
#include <QPointer>
#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

// Member of an object that is no QObject and listens to events: its subscriptions end with it. Declare it
// last.
class Lifetime
{
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) {}
    Lifetime& operator=(const Lifetime&) { return *this; }
    std::weak_ptr<const void> watch() const { return m_life; }

private:
    std::shared_ptr<const void> m_life = std::make_shared<char>();
};

// Raises events at once, inside the raising call. An event is a small struct with its text name:
//     struct ClassOvered { static constexpr auto name = "classOvered"; };
// An owner has at most one listener for each kind of event of a target: a second one would be a mistake, and
// is refused with an exception. A listener added during an event does not get it, one removed during it
// doesn't either. The target may be destroyed by its own event.
class EventTarget
{
public:
    EventTarget();
    EventTarget(const EventTarget&) = delete;
    EventTarget& operator=(const EventTarget&) = delete;
    virtual ~EventTarget();

    template <class Event>
    void raise(const Event& event = {}) const
    {
        deliver(typeid(Event), &event);
    }

    template <class Event, class Function>
    void on(const QObject* owner, Function function)
    {
        add(typeid(Event), Event::name, {owner, QPointer<const QObject>(owner), {}, false},
            wrap<Event>(std::move(function)));
    }
    template <class Event, class Function>
    void on(const Lifetime& owner, Function function)
    {
        add(typeid(Event), Event::name, {&owner, {}, owner.watch(), true}, wrap<Event>(std::move(function)));
    }

    template <class Event>
    void off(const QObject* owner)
    {
        remove(owner, typeid(Event));
    }
    template <class Event>
    void off(const Lifetime& owner)
    {
        remove(&owner, typeid(Event));
    }
    void off(const QObject* owner) { remove(owner, typeid(void)); }
    void off(const Lifetime& owner) { remove(&owner, typeid(void)); }

    template <class Event>
    bool isHeard() const
    {
        return count(typeid(Event)) > 0;
    }
    int listenerCount() const { return count(typeid(void)); } // for tests that look for forgotten listeners

private:
    using Function = std::function<void(const void*)>;
    struct Owner
    {
        const void* id;
        QPointer<const QObject> object;
        std::weak_ptr<const void> life;
        bool usesLife;
        bool alive() const { return usesLife ? !life.expired() : !object.isNull(); }
    };
    struct Listener
    {
        std::type_index kind;
        const char* name;
        Owner owner;
        std::shared_ptr<const Function> function; // empty once removed
    };
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    template <class Event, class F>
    static Function wrap(F function)
    {
        return [function = std::move(function)](const void* event) mutable {
            if constexpr (std::is_invocable_v<F&, const Event&>)
                function(*static_cast<const Event*>(event));
            else
                function();
        };
    }
    void add(std::type_index kind, const char* name, Owner owner, Function function);
    void remove(const void* owner, std::type_index kind);
    void deliver(std::type_index kind, const void* event) const;
    int count(std::type_index kind) const;

    std::shared_ptr<Listeners> m_listeners;
};
