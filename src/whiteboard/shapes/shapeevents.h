#pragma once

class ShapesOutterContainer;

// What a shape tells the canvas. The canvas reads the shape itself, which may be replaced while it tells.
struct ShapeEvent
{
    ShapesOutterContainer& shape;
};
struct ShapeSelected : ShapeEvent
{
    static constexpr auto name = "shapeSelected";
};
struct ShapeUpdate : ShapeEvent
{
    static constexpr auto name = "shapeUpdate";
};
struct ShapeReleased : ShapeEvent
{
    static constexpr auto name = "shapeReleased";
};
struct ClusterDrag : ShapeEvent
{
    static constexpr auto name = "ClusterDrag";
};
