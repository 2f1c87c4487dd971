/*
 * Puts the presenter's offer before the user and sends back his answer. An offer opens the
 * acceptor and starts the watch, which can refuse through the same acceptor. The acceptor's events
 * lead to accepted() or denied(), and both end in close(). Its state is the only mark of an open
 * question, so one offer is handled at a time.
 */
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
    // Both kinds of consent get the same answer, since the offer itself says what it is about.
    acceptor.on<AttendeeAllowAudioControl>(m_life, [this] { accepted(); });
    acceptor.on<AttendeeDenyControl>(m_life, [this] { denied(); });
    m_watch.isAsking = [this] { return isOpen(); };
    m_watch.refuse = [this] { acceptor.attendeeDenyControls(); };
}

void ConsentRequest::VideoAccessFromPresenter(const Record& record)
{
    const ControlRecord offer(record);
    // A second offer during an open question is dropped without an answer.
    if (isOpen() || !m_context.isOwnId(offer.user()))
        return;
    acceptor.open(question(offer), offer);
    m_watch.startNoResponseTimer(offer.type());
}

AttendeeControlAcceptor::State ConsentRequest::question(const ControlRecord& offer) const
{
    if (offer.isAbout(Medium::Voice))
        return AttendeeControlAcceptor::HasGotAudio;
    // A picture offered to somebody without audio gets the same question as an offer of any other
    // type.
    return offer.isAbout(Medium::Picture) && m_context.info.HasAudioControl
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
    ControlRecord& own = m_context.fields.audioVideoGlobalObj;
    // Without this a refusal from a record that names nobody yet would not say whose it is.
    if (own.user().isNothing())
        own.setUser(m_context.info.UserID);
    m_context.callMain(u"AttendeeDeniedVideoControl"_s, {m_context.info.HasAudioControl, own.toRecord()});
    close();
}

void ConsentRequest::close()
{
    // Blocking calls this whether or not a question is open; if none is, the watch is left alone.
    if (!isOpen())
        return;
    m_watch.stop();
    acceptor.close();
}
