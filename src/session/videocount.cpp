#include "session/videocount.h"

#include "shell/groupof.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto countDelay = 15s; // the server needs a while to drop the streams of who left

} // namespace

void VideoCount::startAnew()
{
    m_recounts.clear();
    m_newest = {};
    m_context.fields.dicVidCount.clear();
    m_context.fields.dicVideoInProgress.clear();
}

void VideoCount::add(const Record& user)
{
    const QString group = groupOf(user);
    int& count = m_context.fields.dicVidCount[group];
    if (ControlRecord::rightOf(user, Medium::Picture) == ControlRecord::Held)
        ++count;
    else if (user.text(u"inProgress") == "1"_L1)
        m_context.fields.dicVideoInProgress.insert(user.integer(u"userID"), group);
}

void VideoCount::countAvailableVideos(const Value& streams)
{
    auto& counts = m_context.fields.dicVidCount;
    if (!streams.isNothing()) {
        m_newest = streams;
        counts.clear();
        for (const auto& value : streams.toList()) {
            const Record stream = value.toRecord();
            if (stream.text(u"userType") != "a"_L1)
                continue;
            counts[groupOf(stream)] += ControlRecord::mediumOf(stream.text(u"streamType")) == Medium::Picture;
            forget(stream.value(u"userID"));
        }
    }
    for (const QString& group : std::as_const(m_context.fields.dicVideoInProgress))
        ++counts[group];
}

void VideoCount::somebodyLeft(const Value& userId, const Value& streams)
{
    forget(userId);
    m_newest = streams;
    m_recounts[userId.toInt()] =
        m_context.platform.scheduler.after(countDelay, [this] { countAvailableVideos(m_newest); });
}
