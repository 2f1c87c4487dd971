#pragma once

#include "session/services.h"
#include "shell/serviceutility.h"

#include <list>

// Tells the web service that the class has begun, until it has understood.
class ClassBeginning
{
public:
    static constexpr int mostRequests = 6;

    ClassBeginning(const SessionServices& services, QString sessionId)
        : m_services(services), m_sessionId(std::move(sessionId))
    {}

    void call2BeginSession();
    bool isConfirmed() const { return m_confirmed; }
    std::function<void()> onToolbarDue; // a while after each step the drawing toolbar slides out or in

private:
    struct Step
    {
        std::unique_ptr<ServiceUtility> call;
        Timer again;
        Timer toolbar;
        Lifetime life;
    };
    void hear(Step& step);

    const SessionServices& m_services;
    const QString m_sessionId;
    int m_requests = 0;
    bool m_confirmed = false;
    std::list<Step> m_steps; // two can run at once
};
