#include "session/phoneviewers.h"

#include "session/controlrequests.h"
#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void PhoneViewers::joined(const Record& ownUser)
{
    if (m_context.platform.device.osCode() != "android"_L1)
        return;
    const bool known = ownUser.contains(u"isIPadUserExist");
    const bool exists = known && ownUser.flag(u"isIPadUserExist");
    m_context.info.setIPadOSUser(exists);
    m_context.fields.audioVideoGlobalObj.setPadViewers(exists);
}

void PhoneViewers::check(const Record& newUser)
{
    ControlRecord& own = m_context.fields.audioVideoGlobalObj;
    if (!m_context.info.getH264Publish() || own.hasPadViewers() != false ||
        !newUser.text(u"OS").contains("iphone"_L1, Qt::CaseInsensitive))
        return;
    m_context.info.setIPadOSUser(true);
    own.setPadViewers(true);
    m_context.layer.raise(session::SetHDData{});
    if (!own.may(Medium::Picture) || !own.sends(Medium::Picture))
        return;
    // The running video has to be published anew for them.
    own.ask(Medium::Picture);
    if (!own.user().isNothing())
        m_requests.UserControlUFC(own);
}
