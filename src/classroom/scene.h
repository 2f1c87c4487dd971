#pragma once

#include "classroom/barcontrol.h"

// What is open in a class at this moment. It is put together whenever something may have changed and never
// kept.
struct Scene
{
    // Each takes the classroom for itself, the chat also over one of the others.
    bool isBoardLarge = false, isVideoLarge = false, isChatLarge = false;
    int videos = 0;
    bool isWaiting = false; // for the class to begin: a presenter may come early
    bool isScreenShared = false;
    bool hasSharedPicture = false; // which fills the classroom: what lies below it takes no keys
    int unread = 0;                // messages since the chat was last seen
    bool isBoardChanged = false;   // since it was last seen

    bool isConnected = true;
    bool isPresenter = false;
    bool isHandUp = false, isHandLocked = false; // raised a moment ago
};

// What shows in consequence.
struct SceneView
{
    bool board = true, video = false, chat = true, tools = true;
    bool waiting = false; // says so where the videos will be
    BarControl raiseHand, messages, boardActivity;
    int messageCount = 0;

    bool operator==(const SceneView&) const = default;
};
SceneView look(const Scene& scene);
