#pragma once

#include <QRectF>
#include <optional>

// What a window of the class tells about its state and place.
namespace LiteWindowBoxEvent {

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
struct RestoreEffectEnd
{
    static constexpr auto name = "restoreEffectEnd";
    QRectF dimension;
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
struct DeleteWB
{
    static constexpr auto name = "deleteWB";
};
struct AddWB
{
    static constexpr auto name = "addWB";
};
// Presses on controls of the title bar whose effect lies with the owner.
struct UndoPressed
{
    static constexpr auto name = "btnUndo";
};
struct RedoPressed
{
    static constexpr auto name = "btnRedo";
};
struct TabListPressed
{
    static constexpr auto name = "hGpTablistNum";
    qreal x; // the middle of the button in the window
};

} // namespace LiteWindowBoxEvent
