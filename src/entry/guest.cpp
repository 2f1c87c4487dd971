#include "entry/guest.h"

using namespace Qt::StringLiterals;

namespace guest {

QString name(Stores& stores) { return stores.open(u"guestScrnNm"_s).value(u"gsn"_s).toText(); }

void rememberName(Stores& stores, const QString& name) { stores.open(u"guestScrnNm"_s).set(u"gsn"_s, name); }

void forgetName(Stores& stores) { stores.open(u"guestScrnNm"_s).clear(); }

Record user(const QString& name)
{
    return {{u"ud"_s, id}, {u"sn"_s, name}, {u"un"_s, u" "_s}, {u"ot"_s, u"0"_s}};
}

} // namespace guest
