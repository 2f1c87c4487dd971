/*
 * Makes up the records that a film, a shared screen and a large video leave behind. Each of them
 * has two records, one from its beginning at `begin` and one from its end at `end`. `records`
 * groups them by storage, while `film` and `share` bring the fields into the order in which they
 * are framed.
 */
#include "practice/server/earliermeeting.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace practice::earliermeeting {

namespace {

// That is 20 seconds and 55 minutes after the meeting began.
const QString begin = u"20000"_s, end = u"3300000"_s; // ms, as everything is dated
const QString presenter = u"7"_s;

// Fields are told apart by their place alone, so none may be left out or moved. `begin` stands in
// both records of the film; just `time`, `change` and `deleted` differ between them.
QString film(const QString& time, const QString& change, const QString& action, const QString& deleted)
{
    const QString address = u"rtmp://127.0.0.1/cfx/st/mp4:earlier/Volcanoes.mp4"_s;
    return delimited::frame({presenter,      u"mp"_s,   address,          address,       u"wp"_s,
                             action,         u"none"_s, u"0.259~0.099"_s, u"0.48~0.8"_s, u"play"_s,
                             u"0"_s,         u"um"_s,   deleted,          begin,         u"0"_s,
                             u"Volcanoes"_s, u"60"_s,   u"mp4"_s,         change,        time});
}

QString share(const QString& time, const QString& status, const QString& subState, const QString& stream)
{
    return delimited::frame({presenter,
                             u"Paul"_s,
                             {},
                             {},
                             time,
                             status,
                             time,
                             u"75"_s,
                             u"70"_s,
                             u"10"_s,
                             u"300"_s,
                             subState,
                             u"1280"_s,
                             u"720"_s,
                             stream});
}

// Names are compared as text, where "100000" would come before "20000". With zeros in front,
// "000000020000" comes before "000000100000".
QString slot(const QString& time) { return time.rightJustified(12, u'0'); } // names sort by age

} // namespace

// The beginning and the end have names of their own, such as "7_20000" and "7_3300000", so the
// later record does not replace the earlier one.
BoardUpdates records()
{
    return {{u"rec_MediaList"_s,
             {{u"ml_%1_1"_s.arg(begin), film(begin, u"action"_s, u"launch"_s, u"N"_s)},
              {u"ml_%1_2"_s.arg(end), film(end, u"del"_s, u"launch"_s, u"Y"_s)},
              {u"cv"_s, QString()}}},
            {u"rec_AdobeSS"_s,
             {{presenter + u'_' + begin, share(begin, u"On"_s, u"j"_s, u"p7_S1_javaSS_20000"_s)},
              {presenter + u'_' + end, share(end, u"Off"_s, u"l"_s, {})}}},
            {u"rec_receivingFSO"_s,
             {{slot(begin), delimited::frame({presenter, presenter, u"max"_s})},
              {slot(end), delimited::frame({presenter, presenter, u"res"_s})}}},
            {u"videoSizeFSO"_s,
             {{slot(begin), delimited::frame({presenter, u"add"_s, presenter, u"-1"_s})},
              {slot(end), delimited::frame({presenter, u"res"_s, presenter, u"-1"_s})}}}};
}

} // namespace practice::earliermeeting
