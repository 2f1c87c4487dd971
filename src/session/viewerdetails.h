#pragma once

#include "base/value.h"

struct LayerContext;

// Both layers answer a viewer who asks how this user is connected. Bandwidths in kbit/s.
void sendDetailsToViewer(const LayerContext& context, const Value& viewerId, const Value& userId, double up,
                         double down);
