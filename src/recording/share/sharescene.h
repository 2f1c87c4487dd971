#pragma once

#include "recording/documents/session.h"

namespace recording {

// Whose screen a class saw, by what the records tell.
struct ShareScene
{
    struct Share
    {
        QString path;
        Time begin{0};
        Time length{0}; // 0: unknown
        bool operator==(const Share&) const = default;
    };

    void begin(const Tab& tab); // one that doesn't name a share leaves the last one as it is
    void apply(const EventRecord& record);

    std::optional<Share> share;
};

} // namespace recording
