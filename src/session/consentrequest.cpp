#include "session/consentrequest.h"

#include "session/controlrequests.h"
#include "session/noresponsewatch.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

ConsentRequest::ConsentRequest(const LayerContext& context, ControlRequests& requests, NoResponseWatch& watch)
    : m_context(context), m_requests(requests), m_watch(watch)
{
    m_context.calls.take(u"VideoAccessFromPresenter"_s, this, &ConsentRequest::VideoAccessFromPresenter);
    acceptor.on<AttendeeAllowVideoControl>(m_life, [this] { accepted(); });
    acceptor.on<AttendeeAllowAudioControl>(m_life, [this] { accepted(); });
    acceptor.on<AttendeeDenyControl>(m_life, [this] { denied(); });
    m_watch.isAsking = [this] { return isOpen(); };
    m_watch.refuse = [this] { acceptor.attendeeDenyControls(); };
}

void ConsentRequest::VideoAccessFromPresenter(const Record& record)
{
    if (isOpen() || !m_context.isOwnId(record.value(u"clientID")))
        return;
    const QString controlType = record.text(u"controlType");
    acceptor.open(question(controlType), record);
    m_watch.startNoResponseTimer(controlType);
}

AttendeeControlAcceptor::State ConsentRequest::question(const QString& controlType) const
{
    if (controlType == "audio"_L1)
        return AttendeeControlAcceptor::HasGotAudio;
    return controlType == "video"_L1 && m_context.info.HasAudioControl
               ? AttendeeControlAcceptor::HasAudio
               : AttendeeControlAcceptor::HasNoControl;
}

void ConsentRequest::accepted()
{
    m_requests.UserControlUFC(acceptor.objRequestInfo);
    close();
}

void ConsentRequest::denied()
{
    Record own = m_context.fields.audioVideoGlobalObj;
    if (own.value(u"clientID").isNothing())
        own.set(u"clientID", own.value(u"userID"));
    m_context.callMain(u"AttendeeDeniedVideoControl"_s, {m_context.info.HasAudioControl, own});
    close();
}

void ConsentRequest::close()
{
    if (!isOpen())
        return;
    m_watch.stop();
    acceptor.close();
}
