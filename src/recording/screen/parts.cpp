#include "recording/screen/parts.h"

namespace recording {

std::vector<Part> makeParts(Playback&) { return {}; }

} // namespace recording
