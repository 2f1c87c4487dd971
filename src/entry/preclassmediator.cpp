#include "entry/preclassmediator.h"

PreClassMediator::PreClassMediator(const EntryHost& host, NavigatorView& view)
    : m_host(host), m_data(view.data), m_strip(host.platform.scheduler, host.device.GetDPIType())
{
    view.setComponent(this);
}

void PreClassMediator::showFailure(const QString& text, std::span<const FailureRow> rows)
{
    for (const auto& row : rows) {
        if (text.contains(QLatin1StringView(row.contains))) {
            m_strip.showTopAlignMsg(m_host.textOf(QString::fromLatin1(row.key)), true, row.width,
                                    QStringLiteral("btnErrorIcon"));
            return;
        }
    }
    m_strip.showTopAlignMsg(text, true, 420, QStringLiteral("btnErrorIcon"));
}

void PreClassMediator::leave()
{
    m_host.application.vwAppOptions.popView();
    m_host.facade().removeMediator(mediatorName());
}

void PreClassMediator::leaveFor(const QString& viewId, const Value& data)
{
    leave();
    m_host.application.vwAppOptions.pushView(viewId, data);
}

void PreClassMediator::leaveForClass(const Record& session)
{
    leave();
    m_host.application.launchSession(session);
}
