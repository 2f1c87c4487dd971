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
    m_context.fields.audioVideoGlobalObj.set(u"isIPadUserExist", exists ? "true" : "false");
}

void PhoneViewers::check(const Record& newUser)
{
    Record own = m_context.fields.audioVideoGlobalObj;
    if (!m_context.info.getH264Publish() || own.text(u"isIPadUserExist") != "false"_L1 ||
        !newUser.text(u"OS").contains("iphone"_L1, Qt::CaseInsensitive))
        return;
    m_context.info.setIPadOSUser(true);
    own.set(u"isIPadUserExist", "true");
    m_context.layer.raise(session::SetHDData{});
    if (own.text(u"videoControl") != "true"_L1 || own.text(u"videoStatus") != "videoStarted"_L1)
        return;
    // The running video has to be published anew for them.
    own.set(u"controlType", "video");
    own.set(u"isTransferControl", "true");
    if (own.contains(u"clientID"))
        m_requests.UserControlUFC(own);
}
