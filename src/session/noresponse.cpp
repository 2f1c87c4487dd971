/*
 * Turns the three-field record of an unanswered offer into a NoResponse and back.
 */
#include "session/noresponse.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

NoResponse NoResponse::read(const QString& record)
{
    // The order must match fields(), which writes the same three positions.
    enum Field { UserId, ControlType, IsAsking };
    const delimited::Fields fields(record);
    return {.userID = fields.text(UserId),
            .controlType = fields.text(ControlType),
            .isAsking = fields.text(IsAsking) == "1"_L1};
}

QStringList NoResponse::fields() const { return {userID, controlType, isAsking ? u"1"_s : u"0"_s}; }
