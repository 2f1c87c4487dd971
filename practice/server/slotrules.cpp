#include "practice/server/slotrules.h"

#include "base/delimited.h"
#include "practice/server/audience.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// Everybody raises their own hand; a presenter lowers any. The others only tell that somebody with a raised
// hand has left or is back.
bool mayTurnHand(const User& user, const QString& slot, const Value& before, const Value& value)
{
    const delimited::Fields hand(value.toText());
    const QString whose = hand.text(1), up = hand.text(3);
    return slot == "rh_"_L1 + whose && (sameId(whose, user.id) || (user.isPresenter && up == "0"_L1) ||
                                        (up == "1"_L1 && delimited::Fields(before.toText()).text(3) == up));
}

// Whoever has writing control drives the films of the class, in his own name. What he did is never changed.
bool mayDriveFilms(const SlotWriter& writer, const QString& slot, bool isNew, const Value& value)
{
    if (!writer.hasWritingControl && !writer.user.isPresenter)
        return false;
    if (slot == "cv"_L1) // the address of the one that is on
        return !value.isUndefined();
    return sameId(delimited::Fields(value.toText()).text(1), writer.user.id) &&
           (slot == "progress"_L1 || (isNew && slot.startsWith("ml_"_L1)));
}

// A shared screen covers everybody's board. Whoever sees that its sender has gone ends it for all.
bool mayShareScreen(const SlotWriter& writer, const QString& slot, const Value& value)
{
    const delimited::Fields share(value.toText());
    if (!slot.startsWith(QString::number(writer.user.id) + u'_') || !sameId(share.text(1), writer.user.id))
        return false;
    return writer.mayFillBoards() || (share.text(6) == "Off"_L1 && !writer.isScreenOfOthers);
}

// Whose entry of the log it is stands in its name; elsewhere nobody is asked for.
std::optional<bool> isOwnLogEntry(const QString& id, const QString& object, const QString& slot)
{
    if (object == "logInfo"_L1)
        return slot.endsWith(u'_' + id);
    if (object.startsWith("rec_"_L1) && slot.startsWith("logs_"_L1))
        return slot.startsWith("logs_"_L1 + id + u'_');
    return std::nullopt;
}

} // namespace

bool SlotWriter::mayFillBoards() const { return user.isPresenter || !user.controls.isEmpty(); }

bool clientMaySee(const User* reader, const QString& object, const QString& slot)
{
    return isOwnLogEntry(reader ? QString::number(reader->id) : QString(), object, slot).value_or(true);
}

bool clientMayWrite(const SlotWriter& writer, const QString& object, const QString& slot, const Value& before,
                    const Value& value)
{
    const User& user = writer.user;
    const QString id = QString::number(user.id);
    const bool isNew = before.isUndefined() && !value.isUndefined();
    if (object.startsWith("tab"_L1) || object == "rec_poll"_L1 || object == "rec_chatall"_L1 ||
        object == "private_all"_L1)
        return false; // written by calls
    if (object == "raiseHand_fso"_L1)
        return mayTurnHand(user, slot, before, value);
    if (object == "rec_MediaList"_L1)
        return mayDriveFilms(writer, slot, isNew, value);
    if (object == "rec_receivingFSO"_L1 || object == "videoSizeFSO"_L1) // a large video lies over the board
        return writer.mayFillBoards();
    if (object == "rec_AdobeSS"_L1)
        return mayShareScreen(writer, slot, value);
    if (const auto isOwn = isOwnLogEntry(id, object, slot))
        return isNew && *isOwn;
    if (object == "fsoUpBwInfo"_L1)
        return slot == id;
    // A presenter's client takes control back from the user who is named here.
    if (object == "vcStatus"_L1 && slot.startsWith("noResp"_L1))
        return value.isNothing() || delimited::Fields(value.toText()).text(0) == id;
    return true;
}

} // namespace practice
