/*
 * Builds the attendee list on top of the live session, with the host, scheduler and texts it
 * needs, and tells it when the own user changes.
 */
#include "people/list/attendeelistlayer.h"
#include "people/list/sessionlisthost.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace people {

std::unique_ptr<IAttendeeList> makeAttendeeList(const WindowContext& context)
{
    const SessionServices& services = context.services;
    // textOf keeps a reference to the texts, which must therefore outlive the window.
    auto window = std::make_unique<AttendeeListLayer>(
        std::make_unique<SessionListHost>(services.info, context.controls),
        AttendeeListLayer::Surroundings{
            .scheduler = services.platform.scheduler,
            .textOf = [&texts = services.texts](const QString& key) { return texts.text(key); },
            .desktopApp = services.platform.settings.text(u"desktopAppSystem"_s, u"linux"_s),
        });
    // The plain pointer stays good after the return, since only the ownership moves.
    context.controls.on<session::OwnUserChange>(window.get(),
                                                [list = window.get()] { list->ownUserChanged(); });
    return window;
}

} // namespace people
