#pragma once

#include "session/layercontext.h"

// Whether the presenter shares the results of the poll: the server keeps it in the shared object "rec_poll".
class PollSharing
{
public:
    explicit PollSharing(const LayerContext& context) : m_context(context) {}

    void createPollSharedObject();
    void nullifyPollSharedObject() { m_object.reset(); }

private:
    void read();

    const LayerContext& m_context;
    std::unique_ptr<rtmp::SharedObject> m_object;
    // Who enters a class isn't told that results are shared already. When the object is let go and opened
    // again, the classroom wants to know, and is told.
    bool m_isFirst = true;
};
