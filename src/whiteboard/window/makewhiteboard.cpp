#include "base/schedulerworker.h"
#include "drawing/picturecache.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/userexpdata.h"
#include "shell/addresses.h"
#include "shell/events.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"
#include "whiteboard/window/sessionboardhost.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

namespace {

// Files were written down with the hosts of their time. Where those lie now is said by the class.
std::shared_ptr<const ContentSources> contentSources(const SessionServices& services)
{
    const GlobalInfo& info = services.info;
    const Settings& settings = services.platform.settings;
    const auto host = [&](const QString& setting, const QString& base) {
        return ContentHosts::Host{settings.text(setting), base};
    };
    const QString omw = info.getomw(), mw = info.getmw(), nsw = info.getnsw(), onsw = info.getonsw();
    return std::make_shared<const ContentSources>(
        ContentSources{.http = services.platform.http,
                       .worker = workerFor(services.platform.scheduler),
                       .slides = {{host(u"omwHost"_s, omw), host(u"mwHost"_s, mw)}, info.getProtocol()},
                       .documents = {{host(u"omwHost"_s, omw), host(u"mwHost"_s, mw),
                                      host(u"oldOmwHost"_s, omw), host(u"oldMwHost"_s, mw)},
                                     info.getProtocol()},
                       .pages = {{host(u"onswHost"_s, onsw), host(u"nswHost"_s, nsw),
                                  host(u"oldNswHost"_s, nsw), host(u"oldOnswHost"_s, onsw)},
                                 info.getProtocol()},
                       .imageEnding = info.GetPptImgWH(),
                       .supportAddress = addresses::support(settings)});
}

} // namespace

std::unique_ptr<IWhiteboard> makeWhiteboard(const WindowContext& context)
{
    const SessionServices& services = context.services;
    auto window = std::make_unique<WhiteboardWindow>(
        std::make_unique<SessionBoardHost>(services, context.controls, context.streaming),
        WhiteboardWindow::Surroundings{
            .scheduler = services.platform.scheduler,
            .textOf = [&texts = services.texts](const QString& key) { return texts.text(key); },
            .tell = [&alert = services.alert](const QString& text) { alert.show(text); },
            .askToDelete =
                [&alert = services.alert](const QString& question) {
                    alert.show(question, {}, u"deleteWhiteBoardDecision"_s);
                },
            .takeKeyboard = [&info = services.info] { info.FocusChild = u"wb"_s; },
            .content = contentSources(services),
        });
    ShapeContext& shapes = window->board()->workspace().shapeContext();
    shapes.dicBitmaps =
        std::make_shared<PictureCache>(services.platform.scheduler, services.platform.http,
                                       QUrl(services.info.getomw()), workerFor(services.platform.scheduler));
    shapes.WritingDirection = services.info.WritingDirection();
    shapes.changeWrittingDirection = [&info = services.info](const QString& direction) {
        info.changeWrittingDirection(direction);
    };
    context.controls.on<session::RemoveOfflineUserInfo>(
        window.get(), [board = window->board()](const session::RemoveOfflineUserInfo& event) {
            board->workspace().left(event.user.text(u"userID"));
        });
    window->board()->on<ContentAwaited>(window.get(),
                                        [&controls = context.controls](const ContentAwaited& event) {
                                            controls.raise(session::PageAwaited{event.isAwaited});
                                        });
    services.info.on<DirectionChange>(window.get(), [&info = services.info, &shapes] {
        shapes.WritingDirection = info.WritingDirection();
        shapes.events.raise<DirectionChanged>();
    });
    return window;
}
