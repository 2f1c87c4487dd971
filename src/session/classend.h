#pragma once

#include "session/layercontext.h"

// The class is over on this client: the server says so on either connection, or the clock does.
class ClassEnd
{
public:
    ClassEnd(const LayerContext& context, std::function<void()> tellClassroom);
    ~ClassEnd();
    void SessionEnd();

private:
    const LayerContext& m_context;
    std::function<void()> m_tellClassroom;
    Timer m_alert;
};
