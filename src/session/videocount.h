#pragma once

#include "session/layercontext.h"

// How many live videos each group has: the presenter may start only so many.
class VideoCount
{
public:
    explicit VideoCount(const LayerContext& context) : m_context(context) {}

    void startAnew();
    void add(const Record& user);                    // who is in the class at the join
    void countAvailableVideos(const Value& streams); // a list of stream entries, or nothing
    void somebodyLeft(const Value& userId, const Value& streams);
    void forget(const Value& userId) { m_context.fields.dicVideoInProgress.remove(userId.toInt()); }

private:
    const LayerContext& m_context;
    Value m_newest;                  // list of streams; a recount that is due takes this one
    std::map<int, Timer> m_recounts; // one for each who left lately
};
