#include "classroom/attendeenames.h"

#include "session/controlslayer.h"

using namespace Qt::StringLiterals;

QUrl AttendeeNames::view() const { return QUrl(u"qrc:/Classroom/LiveClass/AttendeeNamesView.qml"_s); }

void AttendeeNames::loadAttendeeList(const Record&)
{
    m_others = m_controls.participantColl;
    emit changed();
}

void AttendeeNames::updateMyName(const QString& name)
{
    m_myName = name;
    emit changed();
}

void AttendeeNames::acknowledge(const QVariant& userId, const QString& userName)
{
    raise(AcknowledgeAttendeeRequest{userId.toString(), userName});
}

QObject* AttendeeNames::others() const { return m_others.get(); }
