/*
 * Listens to the speakers' changed signal, maximizes their window when one speaker becomes large
 * and restores it at a fixed size afterwards.
 */
#include "recording/voices/videocontainerbox.h"

#include "recording/playback/fitting.h"

namespace recording {

namespace {

constexpr QSizeF restored(360, 400);

}

VideoContainerBox::VideoContainerBox(WindowBox& window, RecAVContainer& speakers)
    : QObject(&speakers), m_window(&window), m_speakers(speakers)
{
    connect(&speakers, &RecAVContainer::changed, this, &VideoContainerBox::follow);
}

void VideoContainerBox::follow()
{
    // The signal also tells of cameras and voices, so only a switch of the large state goes on.
    if (!m_window || std::exchange(m_isLarge, m_speakers.isMaxState()) == m_speakers.isMaxState())
        return;
    if (m_isLarge)
        maximizeV4Videos();
    else
        restoreV4Videos();
}

void VideoContainerBox::maximizeV4Videos()
{
    m_window->allowPop = false;
    m_window->update();
    if (!m_window->isMaximized())
        m_window->maximizeWindow();
}

void VideoContainerBox::restoreV4Videos()
{
    m_window->allowPop = true;
    m_window->update();
    // Set before restoring, so the window comes back 360 by 400 at its former corner, fitted to
    // the area of a maximized window.
    m_window->restoreCoordinates =
        fitted({m_window->restoreCoordinates.topLeft(), restored}, m_window->onMaximize.size());
    m_window->restoreWindow();
}

} // namespace recording
