#pragma once

#include <QString>

// What the classroom tells the screen around it.
struct FmsConnChatBtn // the main connection came or went: isFmsConnected
{
    static constexpr auto name = "fmsConnChatBtn";
};
struct FMSConnReject // the server does not let this user in
{
    static constexpr auto name = "FMSConnReject";
};
struct MediaPlayerLaunched
{
    static constexpr auto name = "mediaPlayerLaunched";
};
struct ScrnShLaunched // the presenter shows his screen, or no longer
{
    static constexpr auto name = "scrnShLaunched";
};
struct UpdateRHCount // a hand went up or down, or can be raised again
{
    static constexpr auto name = "updateRHCount";
};
