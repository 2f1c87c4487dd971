#include "classroom/classbeginning.h"

using namespace Qt::StringLiterals;

void ClassBeginning::call2BeginSession()
{
    Step& step = m_steps.emplace_back();
    step.toolbar = m_services.platform.scheduler.after(3500ms, [this] { onToolbarDue(); });
    if (m_requests >= mostRequests)
        return;
    ++m_requests;
    step.call = std::make_unique<ServiceUtility>(m_services.platform.http, m_services.paths,
                                                 m_services.platform.scheduler);
    step.call->on<ServiceResult>(step.life, [this, &step] { hear(step); });
    step.call->initiateHttpService(u"POST"_s, u"beginsession"_s, {}, {{u"sc"_s, m_sessionId}});
}

void ClassBeginning::hear(Step& step)
{
    const auto again = [&](Scheduler::Duration pause) {
        step.again = m_services.platform.scheduler.after(pause, [this] { call2BeginSession(); });
    };
    if (step.call->resultStatus != 1) {
        again(5000ms);
        return;
    }
    const XmlNode& answer = step.call->resultData;
    if (reply::status(answer) == reply::Status::Fail)
        again(4000ms);
    else if (reply::status(answer) == reply::Status::Ok && reply::method(answer, "beginsession"))
        m_confirmed = true;
}
