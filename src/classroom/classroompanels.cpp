#include "classroom/classroompanels.h"

#include "classroom/emptywindows.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

ClassroomPanels::ClassroomPanels(const SessionServices& services, ControlsLayer& controls,
                                 SControlsLayer& streaming, const ClassroomWindows& makers)
    : ClassroomPanels({services, controls, streaming, nullptr}, withEmptyWindows(makers))
{}

ClassroomPanels::ClassroomPanels(const WindowContext& context, const ClassroomWindows& makers)
    : wbContainer(context, makers.whiteboard, context.services.texts.text(u"TabWb"_s)),
      mediaLayer(context, makers.media, context.services.texts.text(u"mediaTitle"_s),
                 ClassroomPanel::Floating),
      chatContainer(context, makers.chat, context.services.texts.text(u"chatTitle"_s)),
      videoContainer(context, makers.video, context.services.texts.text(u"videoTitle"_s)),
      objSSLayer(context, makers.screenShare, context.services.texts.text(u"screenWinTitle"_s),
                 ClassroomPanel::Floating),
      attendeeListContainer(context, makers.attendees, context.services.texts.text(u"LMTTAttList"_s),
                            ClassroomPanel::Hanging),
      pollingObj(context, makers.poll, context.services.texts.text(u"poll"_s), ClassroomPanel::PopUp),
      pbCom(makers.publisher(context)), raiseHandNotification(makers.raiseHand(context))
{
    videoContainer.allowMaximize = false; // it follows the shared record of the big view
}

void ClassroomPanels::all(void (IClassPart::*turn)()) const
{
    for (const ClassroomPanel* window : windows)
        (window->content().*turn)();
    (raiseHandNotification.get()->*turn)();
    (pbCom.get()->*turn)();
}

QObjectList ClassroomPanels::ofKind(std::initializer_list<ClassroomPanel::Kind> kinds) const
{
    QObjectList found;
    for (ClassroomPanel* window : windows) {
        if (std::ranges::find(kinds, window->kind()) != kinds.end())
            found.append(window);
    }
    return found;
}
