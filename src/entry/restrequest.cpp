#include "entry/restrequest.h"

void RestRequest::post(const QString& method, const Fields& form, Done done)
{
    m_call = std::make_unique<ServiceUtility>(m_host.platform.http, m_host.paths, m_host.platform.scheduler);
    m_call->on<ServiceResult>(m_life, [this, done = std::move(done)] {
        const auto answered = std::move(m_call);
        // Networks put their own login page in the place of what they don't let through.
        const bool isService = answered->resultStatus == 1 && answered->resultData.hasAttribute("st");
        done(isService ? answered->resultData : XmlNode());
    });
    m_call->initiateHttpService(QStringLiteral("POST"), method, {}, form);
}
