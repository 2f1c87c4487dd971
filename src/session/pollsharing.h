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
    // What stands there when the class is entered is no news. After the object was let go and opened again it
    // is: so the classroom asks for the state.
    bool m_isFirst = true;
};
