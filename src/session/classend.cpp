#include "session/classend.h"

#include "shell/notices/alert.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

ClassEnd::ClassEnd(const LayerContext& context, std::function<void()> tellClassroom)
    : m_context(context), m_tellClassroom(std::move(tellClassroom))
{
    m_context.calls.take(u"SessionEnd"_s, this, &ClassEnd::SessionEnd);
}

ClassEnd::~ClassEnd()
{
    if (m_alert.active() && m_context.alert.parent_name == "SessionEnd"_L1)
        m_context.alert.parent_name.clear();
}

void ClassEnd::SessionEnd()
{
    if (!m_context.dispatcher.isHeard<ExitSessionAnswer>()) // no class on the screen
        return;
    m_context.callMain(u"AutoSessionEnd"_s);
    m_context.callStreaming(u"AutoSessionEnd"_s);

    // Whatever else is asked has no answer any more. Only the alert of the class that is over stays: the
    // server says it on both connections.
    IpadAlert& alert = m_context.alert;
    if (alert.parent_name != "SessionEnd"_L1)
        alert.removeComp();
    m_tellClassroom();
    if (!alert.parent_name.isEmpty())
        return;
    alert.parent_name = u"SessionEnd"_s;
    m_alert = m_context.platform.scheduler.after(300ms, [this] {
        m_context.alert.show(m_context.texts.text(u"DVThisClsOverMsg"_s), {}, u"SessionEnd"_s);
    });
}
