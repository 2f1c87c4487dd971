#pragma once

#include "session/layercontext.h"

// Says when a server has fallen silent that has reported before, and has the connection ask itself whether it
// is dead: a line can die without a word, and it takes the system up to a minute to notice. Whatever comes is
// a sign of life: behind a full board the reports are late.
class SilenceWatch
{
public:
    using Line = rtmp::Connection* (LayerContext::*)() const;
    SilenceWatch(const LayerContext& context, Line line) : m_context(context), m_line(line) {}

    void begin(); // with each report; ends with the connection

private:
    void look();

    const LayerContext& m_context;
    Line m_line;
    quint64 m_received = 0;
    int m_silentSeconds = 0;
    Timer m_look;
};
