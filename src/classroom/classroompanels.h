#pragma once

#include "classroom/classroompanel.h"

class Texts;

// All that takes part in one class, each an entry of one list. The screen shows every window that stands
// there; joining, losing the connection and leaving go through all parts.
struct ClassroomPanels
{
    ClassroomPanels(const SessionServices& services, ControlsLayer& controls, SControlsLayer& streaming,
                    const ClassroomWindows& makers);

    Panel<IWhiteboard> wbContainer;
    Panel<IMedia> mediaLayer;
    Panel<IChat> chatContainer;
    Panel<IVideo> videoContainer;
    Panel<IScreenShare> objSSLayer;
    Panel<IAttendeeList> attendeeListContainer;
    Panel<IPoll> pollingObj;
    const std::vector<ClassroomPanel*> windows{&wbContainer,    &mediaLayer, &chatContainer,
                                               &videoContainer, &objSSLayer, &attendeeListContainer,
                                               &pollingObj};

    std::unique_ptr<IPublisher> pbCom;
    std::unique_ptr<IRaiseHand> raiseHandNotification;

    void all(void (IClassPart::*turn)()) const;
    QObjectList ofKind(std::initializer_list<ClassroomPanel::Kind> kinds) const;

private:
    ClassroomPanels(const WindowContext& context, const ClassroomWindows& makers);
};
