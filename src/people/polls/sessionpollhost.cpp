#include "people/polls/sessionpollhost.h"

#include "rtmp/connection.h"
#include "session/controlslayer.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace people {

QString SessionPollHost::pollApi() const { return m_info.pollApiBasePath; }
QString SessionPollHost::account() const { return m_info.AccountNo; }
QString SessionPollHost::userCode() const { return m_info.UserCode; }
int SessionPollHost::userId() const { return m_info.UserID; }
QString SessionPollHost::userName() const { return m_info.UserName; }
bool SessionPollHost::isAttendee() const { return m_info.UserType() == "a"_L1; }
std::shared_ptr<RecordList> SessionPollHost::participants() const { return m_controls.participantColl; }
RecordList& SessionPollHost::answers() { return m_controls.pollReceiverArray; }

bool SessionPollHost::sendAnswer(int option, int pollId)
{
    return m_controls.sendPollAnswerToPresenter(m_info.UserID, m_controls.pollPublisherID, option, pollId);
}

std::unique_ptr<rtmp::SharedObject> SessionPollHost::pollRecord()
{
    rtmp::Connection* const main = m_info.FMSConnection;
    return main && main->isConnected() ? main->sharedObject(u"rec_poll"_s) : nullptr;
}

void SessionPollHost::log(int code, const QString& extra)
{
    m_controls.writeLogs(usageLine(code) + extra, true);
}

} // namespace people
