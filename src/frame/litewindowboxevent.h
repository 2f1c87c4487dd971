#pragma once

#include <QRectF>
#include <optional>

// What a window tells about its state and place. To PreMaximize, PreRestore, MinimizeEffectEnd and DragEnd
// nobody listens yet.
namespace LiteWindowBoxEvent {

struct TitlePressed // beside its buttons
{
    static constexpr auto name = "titlePressed";
};
struct PreMaximize // the user pressed the toggle: what the owner sets now is what the click then uses
{
    static constexpr auto name = "preMaximize";
};
struct PreRestore
{
    static constexpr auto name = "preRestore";
};
struct Maximize
{
    static constexpr auto name = "maximize";
    QRectF dimension; // where it is going
};
struct Restore
{
    static constexpr auto name = "restore";
    QRectF dimension;
};
struct Minimize
{
    static constexpr auto name = "minimize";
    QRectF dimension;
};
struct MoveEffectEnd
{
    static constexpr auto name = "moveEffectEnd";
    QRectF dimension;
};
struct MaximizeEffectEnd
{
    static constexpr auto name = "maximizeEffectEnd";
    QRectF dimension;
};
struct MinimizeEffectEnd
{
    static constexpr auto name = "minimizeEffectEnd";
    QRectF dimension;
};
struct RestoreEffectEnd
{
    static constexpr auto name = "restoreEffectEnd";
    QRectF dimension;
};
struct RoomChanged // around the window
{
    static constexpr auto name = "roomChanged";
};
struct DragStart
{
    static constexpr auto name = "dragStart";
    QRectF dimension;
};
struct DragEnd
{
    static constexpr auto name = "dragEnd";
    QRectF dimension;
};

} // namespace LiteWindowBoxEvent
