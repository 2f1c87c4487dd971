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

void RememberedLogin::remember(const QString& userName, const QString& password, const Record& user)
{
    m_store.clear();
    m_store.set(u"un"_s, userName);
    m_store.set(u"pd"_s, password);
    m_store.set(u"signOut"_s, u"false"_s);
    m_store.set(u"obj"_s, user);
}

void RememberedLogin::signOut()
{
    if (isPresent())
        m_store.set(u"signOut"_s, u"true"_s);
}
