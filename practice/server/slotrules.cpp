#include "practice/server/slotrules.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace practice {

bool clientMayWrite(int user, const QString& object, const QString& slot, const Value& before,
                    const Value& value)
{
    const QString id = QString::number(user);
    const bool isNew = before.isUndefined() && !value.isUndefined();
    if (object.startsWith("tab"_L1) || object == "rec_poll"_L1 || object == "rec_chatall"_L1 ||
        object == "private_all"_L1)
        return false; // written by calls
    if (object == "logInfo"_L1)
        return isNew && slot.endsWith(u'_' + id);
    if (object.startsWith("rec_"_L1) && slot.startsWith("logs_"_L1))
        return isNew && slot.startsWith("logs_"_L1 + id + u'_');
    if (object == "fsoUpBwInfo"_L1)
        return slot == id;
    // A presenter's client takes control back from the user who is named here.
    if (object == "vcStatus"_L1 && slot.startsWith("noResp"_L1))
        return value.isNothing() || delimited::Fields(value.toText()).text(0) == id;
    return true;
}

} // namespace practice
