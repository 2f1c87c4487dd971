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

// Of rich text boxes.
struct TextChange : ShapeEvent // TextData
{
    static constexpr auto name = "textChange";
};
struct GetFormat : ShapeEvent // Format, for the property panel: nobody listens yet
{
    static constexpr auto name = "getFormat";
};
struct ShowProperties : ShapeEvent // its text is being edited
{
    static constexpr auto name = "showProperties";
};
struct LengthChange : ShapeEvent // the highlighter was put down; nobody listens yet
{
    static constexpr auto name = "lengthChange";
};

// Of plain ones.
struct TextLanguageChange : ShapeEvent // TextData
{
    static constexpr auto name = "textChange";
};
struct SelectTextLanguage : ShapeEvent
{
    static constexpr auto name = "selectTextLanguage";
};
struct RemoveTextLanguage : ShapeEvent // it asks to be deleted
{
    static constexpr auto name = "removeTextLanguage";
};
