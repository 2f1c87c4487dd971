/*
 * Puts the chat of a class together and ties it to its window frame. Calls go both ways: the chat
 * can toggle the frame, and the frame tells the chat when it is maximized, restored, shown or
 * hidden.
 */
#include "frame/litewindowbox.h"
#include "people/chat/chatcontainer.h"
#include "people/sessionclasslink.h"
#include "shell/texts.h"

namespace people {

std::unique_ptr<IChat> makeChat(const WindowContext& context)
{
    auto chat = std::make_unique<ChatContainer>(
        std::make_unique<SessionClassLink>(context.services, context.controls),
        context.services.platform.scheduler,
        [&texts = context.services.texts](const QString& key) { return texts.text(key); });
    chat->onRoomWanted = [frame = context.frame] { frame->clickToggle(); };
    context.frame->on<LiteWindowBoxEvent::Maximize>(chat.get(),
                                                    [chat = chat.get()] { chat->setMaximized(true); });
    context.frame->on<LiteWindowBoxEvent::Restore>(chat.get(),
                                                   [chat = chat.get()] { chat->setMaximized(false); });
    // The chat is the context object, so Qt drops this connection when the chat is destroyed.
    QObject::connect(context.frame, &LiteWindowBox::shownChanged, chat.get(),
                     [chat = chat.get(), frame = context.frame] { chat->setShown(frame->isShown()); });
    return chat;
}

} // namespace people
