#pragma once

// What the canvas tells the window around it. Listeners read the canvas.
struct MouseDownEvt
{
    static constexpr auto name = "mouseDownEvt";
};
struct ShapeSelectionEvent // SelectedShapeType; nobody listens yet
{
    static constexpr auto name = "shapeSelectionEvent";
};
struct UndoEvent // UndoPossible
{
    static constexpr auto name = "undoEvent";
};
struct RedoEvent // RedoPossible
{
    static constexpr auto name = "redoEvent";
};
struct WorkspaceInUse // somebody else is drawing a stroke
{
    static constexpr auto name = "workspaceInUse";
};
struct WorkspaceNotInUse
{
    static constexpr auto name = "workspaceNotInUse";
};
struct AutoScrollEnd // nobody listens yet
{
    static constexpr auto name = "autoScrollEnd";
};
struct ShapeSynced // a change of the tab arrived
{
    static constexpr auto name = "shapeSynced";
    bool isNews = true; // not when it was read again and is as it was
};
struct WbToolChange // the tool changed without the toolbar
{
    static constexpr auto name = "wbtoolchange";
};
