#include "classroom/classroompanels.h"

#include "classroom/emptywindows.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

ClassroomFrames::ClassroomFrames(Scheduler& scheduler, const Texts& texts)
    : wbContainer(scheduler), videoContainer(scheduler), chatContainer(scheduler), mediaLayer(scheduler),
      objSSLayer(scheduler), attendeeListContainer(scheduler)
{
    const std::pair<LiteWindowBox&, QString> titles[] = {
        {wbContainer, u"TabWb"_s},         {videoContainer, u"videoTitle"_s},
        {chatContainer, u"chatTitle"_s},   {mediaLayer, u"mediaTitle"_s},
        {objSSLayer, u"screenWinTitle"_s}, {attendeeListContainer, u"LMTTAttList"_s}};
    for (const auto& [window, title] : titles) {
        window.titleText = texts.text(title);
        window.topBarHeight = 40; // room for fingers
        window.allowDrag = false; // they fill the classroom together
        window.loaderVisible = false;
    }
    wbContainer.tabListVisible = true;
    wbContainer.undoRedoVisible = true;
    videoContainer.allowMaximize = false; // it follows the shared record of the big view
    for (auto* floating : {&mediaLayer, &objSSLayer, &attendeeListContainer}) {
        floating->allowMaximize = false;
        floating->hideWindowBox();
    }
    attendeeListContainer.allowDrag = true;
    attendeeListContainer.allowShadow = true;
}

ClassroomPanels::ClassroomPanels(const SessionServices& services, ControlsLayer& controls,
                                 SControlsLayer& streaming, const ClassroomWindows& makers)
    : ClassroomFrames(services.platform.scheduler, services.texts)
{
    const auto fill = [&](auto& window, const auto& make, LiteWindowBox* frame = nullptr) {
        window = make({services, controls, streaming, frame});
    };
    const ClassroomWindows all = withEmptyWindows(makers);
    fill(whiteboard, all.whiteboard, &wbContainer);
    fill(video, all.video, &videoContainer);
    fill(chat, all.chat, &chatContainer);
    fill(pbCom, all.publisher);
    fill(raiseHandNotification, all.raiseHand);
    fill(attendees, all.attendees, &attendeeListContainer);
    fill(media, all.media, &mediaLayer);
    fill(screenShare, all.screenShare, &objSSLayer);
    fill(poll, all.poll);
}
