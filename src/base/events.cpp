#include "base/events.h"

#include <algorithm>
#include <stdexcept>

EventTarget::EventTarget() : m_listeners(std::make_shared<Listeners>()) {}

EventTarget::~EventTarget()
{
    // An event that is being delivered holds the listeners; they must not hear the rest of it.
    for (const auto& listener : *m_listeners)
        listener->function.reset();
}

void EventTarget::add(std::type_index kind, const char* name, Owner owner, Function function)
{
    std::erase_if(*m_listeners, [](const auto& l) { return !l->function || !l->owner.alive(); });
    for (const auto& listener : *m_listeners) {
        if (listener->kind == kind && listener->owner.id == owner.id)
            throw std::logic_error(std::string("listens already to ") + name);
    }
    m_listeners->push_back(std::make_shared<Listener>(
        Listener{kind, name, std::move(owner), std::make_shared<const Function>(std::move(function))}));
}

void EventTarget::remove(const void* owner, std::type_index kind)
{
    std::erase_if(*m_listeners, [&](const auto& l) {
        const bool gone = l->owner.id == owner && (kind == typeid(void) || l->kind == kind);
        if (gone)
            l->function.reset();
        return gone;
    });
}

void EventTarget::deliver(std::type_index kind, const void* event) const
{
    Listeners hearing;
    for (const auto& listener : *m_listeners) {
        if (listener->kind == kind)
            hearing.push_back(listener);
    }
    for (const auto& listener : hearing) {
        const auto function = listener->function; // held: the listener may remove itself while it runs
        if (function && listener->owner.alive())
            (*function)(event);
    }
}

int EventTarget::count(std::type_index kind) const
{
    return int(std::count_if(m_listeners->begin(), m_listeners->end(), [&](const auto& l) {
        return l->function && l->owner.alive() && (kind == typeid(void) || l->kind == kind);
    }));
}
