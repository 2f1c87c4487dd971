#pragma once

#include "classroom/litewindowbox.h"
#include "classroom/windows.h"

struct ClassroomFrames
{
    ClassroomFrames(Scheduler& scheduler, const Texts& texts);
    LiteWindowBox wbContainer, videoContainer, chatContainer, mediaLayer, objSSLayer, attendeeListContainer;
};

// The windows of one class in their frames.
struct ClassroomPanels : ClassroomFrames
{
    ClassroomPanels(const SessionServices& services, ControlsLayer& controls, SControlsLayer& streaming,
                    const ClassroomWindows& makers);

    std::unique_ptr<IWhiteboard> whiteboard;
    std::unique_ptr<IVideo> video;
    std::unique_ptr<IChat> chat;
    std::unique_ptr<IPublisher> pbCom;
    std::unique_ptr<IRaiseHand> raiseHandNotification;
    std::unique_ptr<IAttendeeList> attendees;
    std::unique_ptr<IMedia> media;
    std::unique_ptr<IScreenShare> screenShare;
    std::unique_ptr<IPoll> poll;
};
