#include "entry/namestore.h"

using namespace Qt::StringLiterals;

namespace {

QString nameKey(const Record& session)
{
    return session.text(u"staticId") + u'_' + session.text(u"sessionId");
}
QString idKey(const QString& sessionId) { return u"ad_"_s + sessionId; }

} // namespace

QString NameStore::name(const Record& session) const
{
    const QString name = m_store.value(nameKey(session)).toText();
    return name == u"undefined" ? QString() : name; // left behind by older versions
}

void NameStore::rememberName(const Record& session, const QString& name)
{
    m_store.set(nameKey(session), name);
}

void NameStore::settleName(Record& session, bool isGuest)
{
    const QString remembered = isGuest ? QString() : name(session);
    if (remembered.isEmpty())
        rememberName(session, session.text(u"name"));
    else
        session.set(u"name", remembered);
}

QString NameStore::attendeeId(const QString& sessionId) const
{
    return m_store.value(idKey(sessionId)).toText(u"0"_s);
}

bool NameStore::hasAttendeeId(const QString& sessionId) const
{
    return !m_store.value(idKey(sessionId)).isUndefined();
}

void NameStore::rememberAttendeeId(const QString& sessionId, const QString& id)
{
    m_store.set(idKey(sessionId), id);
}
