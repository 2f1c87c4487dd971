#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QStringList>

class BoardShapes;
class Canvas;

// What is selected, by name: shapes and groups that lie on the canvas. Frames, the property bar and whatever
// is done to the selection follow from these names. There are some only while the select tool is in the hand.
class Selection
{
public:
    Selection(Canvas& canvas, BoardShapes& shapes) : m_canvas(canvas), m_shapes(shapes) {}

    const QStringList& names() const { return m_names; }
    std::vector<ShapePtr> selected() const;
    bool isCluster() const { return m_names.size() > 1; }
    bool isInCluster(const ShapesOutterContainer& shape) const; // and moves with the others
    bool isInHand(const QString& uniqueName) const; // the finger is on it, or on another one of the cluster

    void shapeSelectionHandler(ShapesOutterContainer& shape); // it was pressed
    void shapeReleasedHandler(const ShapesOutterContainer& shape);
    void showNewShapeAnchors(const ShapePtr& shape); // this user has just made or changed it
    void select(const QStringList& names);           // these and no others
    void clear();
    void forget(const QString& uniqueName, bool isDeleted); // somebody else changed the shape
    void showAnchors() const;                               // again: a group was built anew

    bool shapeClicked = false; // a shape took the press before it came to the canvas

    // What the window is told.
    void showShapeProperty(const ShapeObjectInfo& info);
    void hideShapeProperties();
    void report(const QString& type);
    QString SelectedShapeType = QStringLiteral("none"); // also "many" and "group"

private:
    void set(const QStringList& names, const QString& member = {});

    Canvas& m_canvas;
    BoardShapes& m_shapes;
    QStringList m_names;
    QString m_member; // that was pressed in the selected group, and shows it
};
