#include "mediaplayer/window/mediaentry.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr int longest = 1'000'000; // seconds, whatever others write
}

bool MediaEntry::isUnderstood() const
{
    if (changeIn != "action"_L1)
        return true;
    const QStringList ofAFilm{u"add"_s, u"launch"_s, u"afterDel"_s},
        ofThePlayer{u"open"_s, u"close"_s, u"end"_s};
    return ofAFilm.contains(info.action) ? !info.url.isEmpty() : ofThePlayer.contains(info.action);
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
    const auto second = [&](int field) { return std::clamp(fields.integer(field), 0, longest); };
    const auto moment = [&](int field) { // "NaN" is neither before nor after any other
        const double time = fields.number(field);
        return std::isfinite(time) ? time : 0;
    };
    return {.uId = fields.integer(1),
            .info = {.url = fields.text(4),
                     .type = fields.text(5),
                     .action = fields.text(6),
                     .state = fields.text(7),
                     .pos = fields.text(8),
                     .dim = fields.text(9),
                     .medAct = fields.text(10),
                     .seek = second(11),
                     .vol = fields.text(12),
                     .del = fields.text(13),
                     .time = moment(14),
                     .progress = second(15),
                     .label = fields.text(16),
                     .duration = second(17),
                     .subType = fields.text(18)},
            .changeIn = fields.text(19),
            .writeTime = std::trunc(moment(20))};
}

} // namespace mediaplayer
