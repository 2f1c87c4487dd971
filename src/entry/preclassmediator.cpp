#include "entry/preclassmediator.h"

#include "entry/classlinkproxy.h"

PreClassMediator::PreClassMediator(const EntryHost& host, NavigatorView& view)
    : m_host(host), m_data(view.data), m_strip(host.platform.scheduler, host.device.GetDPIType())
{
    view.setComponent(this);
}

namespace {

const PreClassMediator::FailureRow* rowFor(const QString& text,
                                           std::span<const PreClassMediator::FailureRow> rows)
{
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const auto& candidate) {
        return text.contains(QLatin1StringView(candidate.contains));
    });
    return row == rows.end() ? nullptr : &*row;
}

} // namespace

QString PreClassMediator::wordsFor(const QString& text, std::span<const FailureRow> rows) const
{
    const auto* row = rowFor(text, rows);
    return row ? m_host.textOf(QString::fromLatin1(row->key)) : text;
}

void PreClassMediator::showFailure(const QString& text, std::span<const FailureRow> rows)
{
    const auto* row = rowFor(text, rows);
    m_strip.showTopAlignMsg(wordsFor(text, rows), true, row ? row->width : 420,
                            QStringLiteral("btnErrorIcon"));
}

void PreClassMediator::invokeAppHandler(const QString& text)
{
    if (text.isEmpty())
        return;
    auto& vo = m_host.proxy<ClassLinkProxy>().vo;
    vo.classLinkURL = QStringLiteral("http://") + text;
    vo.isAppInvk = true;
    leaveFor(QStringLiteral("ClassLinkView"));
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
