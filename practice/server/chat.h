#pragma once

#include "practice/server/audience.h"
#include "practice/server/sharedobjects.h"

namespace practice {

// Keeps what is said in the class, to all or to one, and gives it to those whom it is meant for.
class Chat
{
public:
    Chat(SharedObjects& objects, const Audience& audience, const Habits& habits)
        : m_objects(objects), m_audience(audience), m_habits(habits)
    {}
    void answer(CallTable& calls);

    // Everybody opens the object with the private messages; each sees only the own ones.
    static bool isPrivate(const QString& object);
    static bool isParty(const User* user, const QString& slot);

    bool numbersPrivate = false; // as it always does with what is said to everybody

private:
    bool mayWrite(const Call& call) const;
    void sayToAll(const Call& call);
    void sayToOne(const Call& call);
    QString stored(const Call& call, const QString& receiver);

    SharedObjects& m_objects;
    const Audience& m_audience;
    const Habits& m_habits;
    bool m_isOpen = true; // for attendees
    int m_count = 0;
};

} // namespace practice
