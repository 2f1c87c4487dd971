#include "entry/namestore.h"

#include "entry/rememberedlogin.h"
#include "entry/sessionlistproxy.h"

using namespace Qt::StringLiterals;

namespace {

QString nameKey(const Record& session)
{
    return session.text(u"staticId") + u'_' + session.text(u"sessionId");
}
QString userKey(const Record& session) { return nameKey(session) + "_user"_L1; }
bool isForAnybody(const Record& session)
{
    const QString id = session.text(u"staticId");
    return id.isEmpty() || id == "none"_L1;
}
QString idKey(const QString& sessionId) { return u"ad_"_s + sessionId; }

} // namespace

// Whoever is signed in, also when his list of classes wasn't open since the start; empty when nobody is.
QString NameStore::user() const
{
    Record user = m_host.proxy<SessionListProxy>().sessionListVO().GetSessionListObj();
    if (const RememberedLogin login(m_host.platform.stores); user.isEmpty() && login.isSignedIn())
        user = login.user();
    return user.isEmpty() ? QString() : user.text(u"ud") + u'_' + user.text(u"sn");
}

QString NameStore::name(const Record& session) const
{
    if (isForAnybody(session)) {
        const Value teller = m_store.value(userKey(session)); // older versions didn't remember him
        if (!teller.isUndefined() && teller.toText() != user())
            return {};
    }
    const QString name = m_store.value(nameKey(session)).toText();
    return name == u"undefined" ? QString() : name; // left behind by older versions
}

void NameStore::rememberName(const Record& session, const QString& name)
{
    m_store.set(nameKey(session), name);
    if (isForAnybody(session))
        m_store.set(userKey(session), user());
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
