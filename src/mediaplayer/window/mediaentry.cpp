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
    MediaId = 3,
    Url,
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
    WriteTime,
    Count = WriteTime + 2 // with the empty one behind the last mark
};
constexpr int longest = 1'000'000; // seconds, whatever others write

// Where each field stands. Names of films may hold the mark, and so do the addresses that are made of them:
// both push the fields behind along.
class Places
{
public:
    explicit Places(const delimited::Fields& fields) : m_fields(fields)
    {
        qsizetype type = Type;
        while (type < fields.count() && fields.text(type) != "wp"_L1 && fields.text(type) != "yt"_L1)
            ++type;
        const qsizetype size = (type - MediaId) / 2; // the address stands there twice
        if (type < fields.count() && type == MediaId + 2 * size && fields.count() >= Count + 2 * (size - 1) &&
            fields.text(MediaId, MediaId + size) == fields.text(type - size, type))
            m_inAddress = size - 1;
        const QStringList changes{u"action"_s, u"state"_s, u"pos"_s, u"dim"_s,     u"medAct"_s,
                                  u"seek"_s,   u"vol"_s,   u"del"_s, u"progress"_s};
        if (!changes.contains(text(ChangeIn)))
            m_inLabel = std::max<qsizetype>(0, fields.count() - Count - 2 * m_inAddress);
    }
    qsizetype operator[](Field field) const
    {
        const qsizetype before = field <= MediaId ? 0 : field == Url ? m_inAddress : 2 * m_inAddress;
        return field + before + (field > Label ? m_inLabel : 0);
    }
    QString text(Field field) const
    {
        const qsizetype inside = field == Url ? m_inAddress : field == Label ? m_inLabel : 0;
        const qsizetype first = (*this)[field];
        return m_fields.text(first, first + 1 + inside);
    }

private:
    const delimited::Fields& m_fields;
    qsizetype m_inAddress = 0, m_inLabel = 0; // marks
};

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
    return delimited::frame({QString::number(uId),
                             u"mp"_s,
                             info.url, // by which the film is known, too
                             info.url, // as it is, or nobody would find it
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
    const delimited::Fields all(text);
    const Places fields(all);
    const auto second = [&](Field field) { return std::clamp(all.integer(fields[field]), 0, longest); };
    const auto moment = [&](Field field) { // "NaN" is neither before nor after any other
        const double time = all.number(fields[field]);
        return std::isfinite(time) ? time : 0;
    };
    return {.uId = all.integer(UserId),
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
