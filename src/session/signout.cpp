#include "session/signout.h"

#include "session/bitratecontrol.h"
#include "session/events.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

SignOut::SignOut(const LayerContext& context, BitRateControl& bitRate)
    : m_context(context), m_bitRate(bitRate)
{
    m_context.calls.take(u"AllreadyLogedIn"_s, this, &SignOut::AllreadyLogedIn);
    m_context.calls.take(u"CreateMessage"_s, this, &SignOut::CreateMessage);
}

void SignOut::AllreadyLogedIn(const Value&)
{
    m_context.log(3203);
    signOut();
}

void SignOut::CreateMessage(const Value&) { tell(m_context.alert, m_context.texts); }

void SignOut::signOut()
{
    m_context.platform.stores.open(u"VC_iPadVc"_s)
        .clear(); // the remembered ids belong to the other place now
    IpadAlert& alert = m_context.alert;
    alert.removeComp();
    alert.parent_name = u"automaticSignOut"_s;
    m_bitRate.cancelDelays();

    // The alert is to appear over the next screen, so its delay outlives this layer.
    const auto delay = std::make_shared<Timer>();
    *delay = m_context.platform.scheduler.after(
        500ms, [delay, &alert, &texts = m_context.texts] { tell(alert, texts); });
    m_context.layer.raise(session::SessionEndedFMS{});
}

void SignOut::tell(IpadAlert& alert, const Texts& texts)
{
    alert.show(texts.text(u"DVSignOutMsg"_s), {}, u"automaticSignOut"_s);
}
