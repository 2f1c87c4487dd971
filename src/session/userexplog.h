#pragma once

#include "session/layercontext.h"

// Writes the figures of UserExpData into the usage log, a second after each minute of the class.
class UserExpLog
{
public:
    explicit UserExpLog(const LayerContext& context) : m_context(context) {}

private:
    [[maybe_unused]] const LayerContext& m_context;
};
