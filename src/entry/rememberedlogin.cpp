#include "entry/rememberedlogin.h"

using namespace Qt::StringLiterals;

bool RememberedLogin::isPresent() const
{
    return !m_store.value(u"un"_s).isNothing() && !m_store.value(u"pd"_s).isNothing();
}

bool RememberedLogin::isSignedIn() const
{
    return isPresent() && m_store.value(u"signOut"_s) == Value(u"false"_s);
}

// The password isn't kept. Its place stays: earlier versions take a login without one for none.
void RememberedLogin::remember(const QString& userName, const Record& user)
{
    m_store.clear();
    m_store.set(u"un"_s, userName);
    m_store.set(u"pd"_s, QString());
    m_store.set(u"signOut"_s, u"false"_s);
    m_store.set(u"obj"_s, user);
}

void RememberedLogin::signOut()
{
    if (!isPresent())
        return;
    m_store.set(u"pd"_s, QString()); // an earlier version kept it
    m_store.set(u"signOut"_s, u"true"_s);
}
