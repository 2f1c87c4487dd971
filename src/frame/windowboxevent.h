#pragma once

#include "frame/litewindowboxevent.h"

// What a window of a past class tells beyond what every window does. The player of past classes listens to
// PreMinimize, PopIn and PopOut, and so far to nothing else of it.
namespace WindowBoxEvent {

using namespace LiteWindowBoxEvent;

struct PreMinimize // the button is down: what the owner sets now is what the click then uses
{
    static constexpr auto name = "preMinimize";
};
struct RestorePressed // the bar that a minimized window has become
{
    static constexpr auto name = "preRestore";
    QRectF dimension;
};
struct PrePopIn
{
    static constexpr auto name = "prePopIn";
};
struct PrePopOut
{
    static constexpr auto name = "prePopOut";
};
struct PopIn // it wants its place among the docked ones
{
    static constexpr auto name = "popIn";
    QRectF dimension;
};
struct PopOut
{
    static constexpr auto name = "popOut";
    QRectF dimension;
};
struct Cross
{
    static constexpr auto name = "cross";
    QRectF dimension;
};
struct ResizeStart
{
    static constexpr auto name = "resizeStart";
    QRectF dimension;
};
struct ResizeEnd
{
    static constexpr auto name = "resizeEnd";
    QRectF dimension;
};
struct SmallWindowHideEffectEnd
{
    static constexpr auto name = "smallWindowHideEffectEnd";
    QRectF dimension;
};
struct TryAgain
{
    static constexpr auto name = "tryAgain";
};

} // namespace WindowBoxEvent
