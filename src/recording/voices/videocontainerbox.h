#pragma once

#include "frame/windowbox.h"
#include "recording/voices/recavcontainer.h"

namespace recording {

// Gives the speakers' window all the room while one of them is large. Afterwards it floats above the board.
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
};

} // namespace recording
