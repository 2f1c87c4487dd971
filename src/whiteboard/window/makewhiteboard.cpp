#include "base/schedulerworker.h"
#include "drawing/picturecache.h"
#include "frame/litewindowbox.h"
#include "session/userexpdata.h"
#include "shell/events.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"
#include "whiteboard/window/sessionboardhost.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

std::unique_ptr<IWhiteboard> makeWhiteboard(const WindowContext& context)
{
    const SessionServices& services = context.services;
    auto window = std::make_unique<WhiteboardWindow>(
        std::make_unique<SessionBoardHost>(services, context.controls, context.streaming),
        WhiteboardWindow::Surroundings{
            .scheduler = services.platform.scheduler,
            .frame = *context.frame,
            .textOf = [&texts = services.texts](const QString& key) { return texts.text(key); },
            .tell = [&alert = services.alert](const QString& text) { alert.show(text); },
            .askToDelete =
                [&alert = services.alert](const QString& question) {
                    alert.show(question, {}, u"deleteWhiteBoardDecision"_s);
                },
            .takeKeyboard = [&info = services.info] { info.FocusChild = u"wb"_s; },
        });
    ShapeContext& shapes = window->board()->workspace().shapeContext();
    shapes.dicBitmaps = std::make_shared<PictureCache>(services.platform.http, QUrl(services.info.getomw()),
                                                       workerFor(services.platform.scheduler));
    shapes.WritingDirection = services.info.WritingDirection();
    shapes.changeWrittingDirection = [&info = services.info](const QString& direction) {
        info.changeWrittingDirection(direction);
    };
    services.info.on<DirectionChange>(window.get(), [&info = services.info, &shapes] {
        shapes.WritingDirection = info.WritingDirection();
        shapes.events.raise<DirectionChanged>();
    });
    return window;
}
