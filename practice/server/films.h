#pragma once

#include "practice/server/recordedstreams.h"
#include "practice/server/web.h"

namespace practice {

// The films and sounds of the account. The web knows where they lie, and the media server streams them: both
// are told here. Those that are called "out of order" fail, each in its own way.
class Films
{
public:
    struct File
    {
        QString title;
        QString path; // on one of the storages
        QString type; // as somebody wrote it
    };
    static const std::vector<File>& files();
    static void layOut(RecordedStreams& streams);
    static WebReply list(); // "mediacontent" of the content API
};

} // namespace practice
