#include "mediaplayer/window/mediaentry.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

enum Field { // of a record, in the order in which text() writes them
    UserId = 1,
    Url = 4,
    Type,
    Action,
    State,
    Pos,
    Dim,
    MedAct,
    Seek,
    Vol,
    Del,
    Time,
    Progress,
    Label,
    Duration,
    SubType,
    ChangeIn,
    WriteTime
};
constexpr int longest = 1'000'000; // seconds, whatever others write

} // namespace

bool MediaEntry::isUnderstood() const
{
    if (changeIn.isEmpty() && info.url.isEmpty() && info.del.isEmpty())
        return false;
    if (changeIn != "action"_L1)
        return true;
    const QStringList ofAFilm{u"add"_s, u"launch"_s, u"afterDel"_s},
        ofThePlayer{u"open"_s, u"close"_s, u"end"_s};
    return ofAFilm.contains(info.action) ? !info.url.isEmpty() : ofThePlayer.contains(info.action);
}

bool MediaEntry::standsAlone() const
{
    return changeIn == "vol"_L1 || changeIn == "pos"_L1 || changeIn == "state"_L1;
}

QString MediaEntry::text() const
{
    const QString url = delimited::plain(info.url);
    return delimited::frame({QString::number(uId),
                             u"mp"_s,
                             url, // by which the film is known, too
                             url,
                             info.type,
                             info.action,
                             info.state,
                             info.pos,
                             info.dim,
                             info.medAct,
                             QString::number(info.seek),
                             info.vol,
                             info.del,
                             numberText(info.time),
                             QString::number(info.progress),
                             delimited::plain(info.label),
                             QString::number(info.duration),
                             delimited::plain(info.subType),
                             changeIn,
                             numberText(std::round(writeTime), 0)});
}

MediaEntry MediaEntry::read(const QString& text)
{
    const delimited::Fields fields(text);
    const auto second = [&](Field field) { return std::clamp(fields.integer(field), 0, longest); };
    const auto moment = [&](Field field) { // "NaN" is neither before nor after any other
        const double time = fields.number(field);
        return std::isfinite(time) ? time : 0;
    };
    return {.uId = fields.integer(UserId),
            .info = {.url = fields.text(Url),
                     .type = fields.text(Type),
                     .action = fields.text(Action),
                     .state = fields.text(State),
                     .pos = fields.text(Pos),
                     .dim = fields.text(Dim),
                     .medAct = fields.text(MedAct),
                     .seek = second(Seek),
                     .vol = fields.text(Vol),
                     .del = fields.text(Del),
                     .time = moment(Time),
                     .progress = second(Progress),
                     .label = readName(fields.text(Label)),
                     .duration = second(Duration),
                     .subType = fields.text(SubType)},
            .changeIn = fields.text(ChangeIn),
            .writeTime = std::trunc(moment(WriteTime))};
}

} // namespace mediaplayer
