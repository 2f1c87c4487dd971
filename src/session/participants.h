#pragma once

#include "session/layercontext.h"

class PhoneViewers;

bool isOnTablet(const Record& user); // and has a client like this one
bool isBlocked(const Record& user);

// Everybody else in the class: one entry for each user id, never the own one. The one place that knows who is
// here, and tells who no longer is.
class Participants
{
public:
    Participants(const LayerContext& context, PhoneViewers& phones);

    void startAnew();             // whoever holds the old list sees it emptied
    void filled();                // tells who has left meanwhile
    void add(const Record& user); // takes the place of an older entry
    // Who lost his connection may be back on another one before the server notices. Then he leaves as he
    // arrives, and what the server says of the lost one no longer counts.
    void arrive(const Record& user);
    void leave(const Record& user);
    void clear();
    void announceStopped() const; // again, to somebody who has changed his group

    // The entry. That of this user himself is in no list, and changes with what the server says all the same.
    std::optional<Record> find(const Value& userId) const;
    void changed(const Record& entry); // one of its fields was changed in place

private:
    void UpdateUserNameUFS(const Value& userId, const QString& name);
    void announceStopped(const Record& user) const;
    void remove(const Value& userId);
    int rowOf(const Value& userId); // -1: not in the class

    const LayerContext& m_context;
    PhoneViewers& m_phones;
    struct Place
    {
        Record entry;
        int row = 0; // when it was seen last
    };
    QHash<int, Place> m_places; // by user id, so that a class of 500 costs no more than one of 10
    QHash<int, Place> m_before; // who was here when the connection was lost
};
