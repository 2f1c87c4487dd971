/*
 * Builds the poll window and ties it to its frame and to the session. The window reaches the
 * outside through the functions handed over here; news of the room, of answers and of people who
 * went comes in through the handlers set below.
 */
#include "frame/litewindowbox.h"
#include "people/polls/poll.h"
#include "people/polls/sessionpollhost.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"

namespace people {

std::unique_ptr<IPoll> makePoll(const WindowContext& context)
{
    const SessionServices& services = context.services;
    ControlsLayer& controls = context.controls;
    context.frame->topBarHeight = 0; // the window has a head of its own
    // The frame pointer is copied into the functions because context is only a parameter. Texts
    // and alert are kept by reference and must outlive the window.
    auto window = std::make_unique<Poll>(
        std::make_unique<SessionPollHost>(services.info, controls),
        Poll::Surroundings{
            .scheduler = services.platform.scheduler,
            .http = services.platform.http,
            .textOf = [&texts = services.texts](const QString& key) { return texts.text(key); },
            .tell = [&alert = services.alert](const QString& message) { alert.show(message); },
            .room = [frame = context.frame] { return frame->surroundings(); },
            .resize = [frame = context.frame](const QSizeF& size) { frame->place(QRectF({}, size)); },
        });
    // The window stays where it is when the return moves its ownership, so the handlers can keep
    // this pointer.
    Poll* const poll = window.get();
    context.frame->on<LiteWindowBoxEvent::RoomChanged>(poll, [poll] { poll->roomChanged(); });
    controls.on<session::RemovePollViewer>(poll, [poll] { poll->removePollViewer(); });
    controls.on<session::PollResult>(poll, [poll] { poll->answersChanged(); });
    controls.on<session::RemoveOfflineUserInfo>(
        poll, [poll](const auto& event) { poll->removeOfflineUserInfo(event.user.text(u"userID")); });
    return window;
}

} // namespace people
