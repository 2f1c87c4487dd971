#include "session/bandwidth.h"

#include "session/events.h"

void Bandwidth::setUp(double kbps)
{
    m_up = kbps;
    m_context.layer.raise(session::SetUpBwValue{});
}
