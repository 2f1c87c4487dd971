#include "entry/parmamsgviewmediator.h"

#include "entry/linkfailures.h"
#include "entry/sessionlistproxy.h"

using namespace Qt::StringLiterals;

ParmaMsgViewMediator::ParmaMsgViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view), m_opened(m_data.toRecord()), m_fromClassList(m_opened.flag(u"isSSLst"))
{
    connect(strip(), &MsgStrip::tryPressed, this, &ParmaMsgViewMediator::tryNow);
}

void ParmaMsgViewMediator::onRegister()
{
    openGate({}); // late failures of the screen before are no news here
    const QString heading = m_opened.text(u"hd"), text = m_opened.text(u"bd");
    const bool complete = !heading.isEmpty() && !text.isEmpty();
    strip()->showInfoMsgWithHeading(complete ? heading : m_host.textOf(u"DVParmaTitle"_s),
                                    complete ? text : m_host.textOf(u"DVParmaMsg"_s), u"blueInfoIcon"_s);
    wait();
}

void ParmaMsgViewMediator::wait(const QString& problem)
{
    m_trying = false;
    m_problem = problem;
    strip()->setTryEnabled(true);
    const Scheduler::Duration tick(EntryFields::getParmaTimeTick());
    m_next = m_host.platform.scheduler.after(tick, [this] { tryNow(); });
    emit changed();
}

void ParmaMsgViewMediator::tryNow()
{
    if (m_trying)
        return;
    m_trying = true;
    m_problem.clear();
    m_next.cancel();
    strip()->setTryEnabled(false);
    emit changed();
    if (m_fromClassList) {
        // The answer to a launch comes here only while a permanent link is being tried again.
        m_host.state().setIsReaatemptParma(true);
        m_host.facade().sendNotification(NotificationNames::CALL_LAUNCH_CLASS,
                                         m_host.proxy<SessionListProxy>().sessionListVO());
    } else {
        proxy().reAttemptParmaResolveUrlService();
    }
}

void ParmaMsgViewMediator::cleanUp()
{
    m_next.cancel();
    strip()->hideInformativeMsg();
    if (!m_fromClassList)
        proxy().removeResolveUrlService();
}

void ParmaMsgViewMediator::back()
{
    if (m_trying)
        return;
    cleanUp();
    m_host.state().setIsReaatemptParma(false);
    if (m_opened.text(u"opener") == u"ClassLinkView")
        return leaveFor(u"ClassLinkView"_s);
    leaveFor(u"SessionListView"_s, Record{{u"ud"_s, m_opened.value(u"ud")},
                                          {u"un"_s, m_opened.value(u"un")},
                                          {u"sn"_s, m_opened.value(u"sn")},
                                          {u"ot"_s, m_opened.value(u"ot")}});
}

void ParmaMsgViewMediator::invokeAppHandler(const QString& text)
{
    if (text.isEmpty())
        return;
    cleanUp();
    m_host.state().setIsReaatemptParma(false);
    PreClassMediator::invokeAppHandler(text);
}

QStringList ParmaMsgViewMediator::listNotificationInterests() const
{
    using namespace NotificationNames;
    return {PARMA_REATTEMPT,      PARMA_TO_VIRTUALCLASS,   PARMA_TO_NAMEVIEW,
            SHOW_RECORDINGS_VIEW, UNSUCCESSFULL_CLASSLINK, UNSUCCESS_FVARSLAUNCHHANDLER};
}

void ParmaMsgViewMediator::handleNotification(const Notification& notification)
{
    using namespace NotificationNames;
    if (notification.name == PARMA_REATTEMPT) {
        wait();
    } else if (notification.name == PARMA_TO_VIRTUALCLASS) {
        cleanUp();
        leaveForClass(notification.as<Record>());
    } else if (notification.name == PARMA_TO_NAMEVIEW) {
        cleanUp();
        leaveFor(u"ClassLinkView"_s);
    } else if (notification.name == SHOW_RECORDINGS_VIEW) {
        // The class was held in the meantime, and its link leads to the recording now.
        cleanUp();
        m_host.state().setIsReaatemptParma(false);
        leaveFor(u"RecordingView"_s, notification.as<Record>());
    } else {
        // Something went wrong; the user sees what, and can go back.
        wait(wordsFor(notification.as<QString>(), linkFailures));
    }
}
