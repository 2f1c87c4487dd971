#include "classroom/scene.h"

SceneView look(const Scene& scene)
{
    const bool isFilled = scene.isVideoLarge || scene.hasSharedPicture; // the chat opens above it
    SceneView view;
    view.chat = scene.isChatLarge || (!scene.isBoardLarge && !isFilled);
    view.board = view.tools = !scene.isChatLarge && !isFilled;
    view.video = !scene.isChatLarge && !scene.isBoardLarge &&
                 (scene.isVideoLarge || (scene.videos > 0 && !scene.hasSharedPicture));
    view.waiting = scene.isWaiting && view.board && view.chat && !view.video;

    view.raiseHand = {!scene.isPresenter, !scene.isScreenShared && !scene.isHandLocked,
                      scene.isHandUp || scene.isHandLocked};
    view.messages = {isFilled || (!view.chat && scene.unread > 0), scene.isConnected, scene.isChatLarge};
    view.messageCount = view.chat ? 0 : scene.unread;
    view.boardActivity = {scene.isChatLarge && scene.isBoardChanged, !scene.isScreenShared, false};
    return view;
}
