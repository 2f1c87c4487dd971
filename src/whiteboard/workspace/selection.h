#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QStringList>

class BoardShapes;
class Canvas;

// What is selected: one shape, a group with the member that was pressed, or several shapes together.
class Selection
{
public:
    Selection(Canvas& canvas, BoardShapes& shapes) : m_canvas(canvas), m_shapes(shapes) {}

    void shapeSelectionHandler(ShapesOutterContainer& shape); // it was pressed
    void shapeReleasedHandler(ShapesOutterContainer& shape);
    void showNewShapeAnchors(const ShapePtr& shape);     // this user has just made or changed it
    void selectAll(const std::vector<ShapePtr>& shapes); // those in the user's frame
    void selectNames(const QStringList& names);          // of shapes that come back together

    void showGroup(const QString& uniqueName); // it was built anew

    void unSelectCluster();
    void unselectShapes();
    void clear();                                           // all of it
    void forget(const QString& uniqueName, bool isDeleted); // somebody else changed the shape

    // What the window is told.
    void showShapeProperty();
    void hideShapeProperties();
    void report(const QString& type);
    QString SelectedShapeType = QStringLiteral("none"); // also "many" and "group"

    QString selectedShapeName; // the shape pressed last
    QString selectedGroupName;
    bool groupSelected = false;
    ShapeObjectInfo selectedGroupInfo;              // as it was when one of its members was pressed
    QStringList arrSelectedShapeNames;              // of several shapes
    std::shared_ptr<ShapeObjectInfo> tempShapeInfo; // the live record of the selected shape
    bool shapeClicked = false;                      // a shape took the press before it came to the canvas

    bool isInCluster(const ShapesOutterContainer& shape) const;          // and moves with the others
    std::vector<ShapePtr> selected(bool alsoWithoutFocus = false) const; // a member means its group
    ShapePtr selectedShape() const;
    ShapePtr selectedGroup() const;

private:
    void pressOnCanvas(ShapesOutterContainer& shape);
    void pressInGroup(ShapesOutterContainer& shape);
    void toggleInCluster(ShapesOutterContainer& shape);
    void leaveGroup();

    Canvas& m_canvas;
    BoardShapes& m_shapes;
    QString m_memberName; // shown as selected in its group
};
