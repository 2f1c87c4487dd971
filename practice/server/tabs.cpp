#include "practice/server/tabs.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString object = u"tabCreation_Fso"_s;
constexpr int userField = 1, pathField = 9;
const QString nobody = u"0"_s; // no client's own id, or that client would take the change for its own

QString slotOf(int tab) { return u"tab10000"_s + QString::number(tab); }

} // namespace

const QString Tabs::pending = u"somePath"_s;
const QString Tabs::failed = u"Error"_s;

int Tabs::add(const QString& label, const QString& type, const QString& path, const QString& version)
{
    int tab = 0;
    while (!m_objects.value(object, slotOf(tab)).isUndefined())
        ++tab;
    const QString none = u"-1"_s;
    m_objects.change(
        object,
        {{slotOf(tab), delimited::frame({nobody, u"wb"_s, QString::number(tab), delimited::plain(label),
                                         u"16777215"_s, u"false"_s, u"1:f,2:r,3:rw"_s, type, path, u"none"_s,
                                         u"noId"_s, u"noName"_s, version, none, none, none})}});
    act(tab, u"a"_s);
    return tab;
}

void Tabs::complete(int tab, const QString& path)
{
    QStringList fields = m_objects.value(object, slotOf(tab)).toText().split(delimited::mark);
    if (fields.size() <= pathField)
        return;
    fields[userField] = nobody;
    fields[pathField] = path;
    m_objects.change(object, {{slotOf(tab), fields.join(delimited::mark)}});
    act(tab, u"cd"_s);
}

void Tabs::select(int tab) { act(tab, u"s"_s); }

// Clients read what happened from this slot alone.
void Tabs::act(int tab, const QString& action)
{
    m_objects.change(
        object, {{u"tabselected"_s, delimited::frame({QString::number(tab), QString::number(tab), action})}});
}

} // namespace practice
