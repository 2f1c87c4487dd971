#pragma once

#include "practice/server/audience.h"
#include "practice/server/school.h"

namespace practice {

// Finds out who wants to enter a class, and whether they may. Clients say what they are; only what they can't
// have made up counts.
class Reception
{
public:
    Reception(const School& school, const Lesson& lesson, Audience& audience)
        : m_school(school), m_lesson(lesson), m_audience(audience)
    {}

    bool isPresenter(const Record& sent) const;
    // Why a client is not let in, as its alerts know the reasons.
    std::optional<QString> refusal(const Record& sent) const;

    struct Guest
    {
        User& user;
        enum { IsNew, IsBack, SignsInElsewhere } how = IsNew;
    };
    Guest recognize(const Record& sent);

    static const QString classOver;
    static const QString classFull;

private:
    User* sameAccount(const QString& staticId, bool isPresenter) const;
    User& enrol(const Record& sent, const QString& name, const QString& staticId);

    const School& m_school;
    const Lesson& m_lesson;
    Audience& m_audience;
    int m_lastId = 100;
};

} // namespace practice
