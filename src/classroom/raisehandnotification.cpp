#include "classroom/raisehandnotification.h"

#include "base/delimited.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

QString slotOf(const QString& userId) { return u"rh_"_s + userId; }

} // namespace

RaiseHandNotification::RaiseHandNotification(const WindowContext& context)
    : m_services(context.services), m_controls(context.controls)
{
    m_services.info.on<SilentDisconnection>(this, [this] { m_object.reset(); });
}

void RaiseHandNotification::createRaiseHandSyncMethod()
{
    follow(m_controls.participantColl);
    auto* connection = m_services.info.FMSConnection;
    if (!connection || !connection->isConnected())
        return;
    m_object = connection->sharedObject(u"raiseHand_fso"_s);
    m_object->onSync = [this](const rtmp::Sync& sync) { read(sync); };
}

void RaiseHandNotification::disconnectFromFMS()
{
    follow(nullptr);
    m_object.reset();
    m_raised.clear();
}

void RaiseHandNotification::follow(const std::shared_ptr<RecordList>& participants)
{
    if (m_participants)
        m_participants->disconnect(this);
    m_participants = participants;
    if (!m_participants)
        return;
    const auto each = [this](int first, int last, auto act) {
        for (int row = first; row <= last; ++row)
            (this->*act)(m_participants->at(row).record(u"userInfo"));
    };
    connect(m_participants.get(), &RecordList::rowsInserted, this,
            [each](const QModelIndex&, int first, int last) {
                each(first, last, &RaiseHandNotification::raiseAgain);
            });
    connect(m_participants.get(), &RecordList::rowsAboutToBeRemoved, this,
            [each](const QModelIndex&, int first, int last) {
                each(first, last, &RaiseHandNotification::lowerWhoLeft);
            });
}

void RaiseHandNotification::read(const rtmp::Sync& sync)
{
    for (const auto& change : sync.changes) {
        const QString value = m_object ? m_object->value(change.slot).toText() : QString();
        if (value.isEmpty())
            continue;
        const delimited::Fields fields(value);
        const QString id = fields.text(1);
        if (fields.text(3) == "1"_L1 && fields.text(4) == "on"_L1) {
            if (!m_raised.contains(id))
                m_raised.prepend(id);
            raise(RaiseHandGenerated{id});
        } else if (!sync.first) {
            m_raised.removeOne(id);
            raise(RaiseHandAcknowledged{id});
        }
    }
}

// Somebody left with a raised hand and is back.
void RaiseHandNotification::raiseAgain(const Record& user)
{
    const QString id = user.text(u"userID");
    if (m_object && delimited::Fields(m_object->value(slotOf(id)).toText()).text(3) == "1"_L1)
        write(id, user.text(u"userName"), true, true);
}

void RaiseHandNotification::lowerWhoLeft(const Record& user)
{
    const QString id = user.text(u"userID");
    if (m_raised.removeOne(id))
        write(id, user.text(u"userName"), true, false);
}

void RaiseHandNotification::raiseHandToPresenter(const QString& userId, const QString& userName)
{
    write(userId, userName, true, true);
}

void RaiseHandNotification::acknowledgeByPresenter(const QString& userId, const QString& userName)
{
    write(userId, userName, false, true);
}

void RaiseHandNotification::write(const QString& userId, const QString& userName, bool raised, bool present)
{
    if (m_object)
        m_object->set(slotOf(userId),
                      delimited::frame({userId, delimited::plain(userName), raised ? u"1"_s : u"0"_s,
                                        present ? u"on"_s : u"off"_s}));
}
