#pragma once

#include "frame/windowbox.h"
#include "recording/voices/recavcontainer.h"

namespace recording {

// Gives the speakers' window all the room while one of them is large, and takes it back to where it was.
class VideoContainerBox final : public QObject
{
public:
    VideoContainerBox(WindowBox& window, RecAVContainer& speakers); // lives as long as the speakers

private:
    void follow();
    void maximizeV4Videos();
    void restoreV4Videos();

    QPointer<WindowBox> m_window;
    RecAVContainer& m_speakers;
    bool m_isLarge = false;
    bool m_wasDocked = false;
};

} // namespace recording
