#pragma once

#include "session/layercontext.h"

// How fast this client can send and receive, in kbit/s.
class Bandwidth
{
public:
    explicit Bandwidth(const LayerContext& context) : m_context(context) {}
    double up() const { return m_up; }
    double down() const { return m_down; }
    void setUp(double kbps);
    void setDown(double kbps) { m_down = kbps; }

private:
    const LayerContext& m_context;
    double m_up = 0;
    double m_down = 0;
};
