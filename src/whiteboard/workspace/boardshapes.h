#pragma once

#include "base/onceaturn.h"
#include "drawing/shaperecord.h"
#include "whiteboard/shapes/shapesouttercontainer.h"
#include "whiteboard/workspace/stacking.h"

#include <QHash>

class Canvas;

// The shapes that lie on the canvas, each built from its record. A changed record replaces its shape.
//
// They are stacked as somebody who joins later finds them (stacking.h): two users who draw at the same moment
// would otherwise see different things on top. What the server has not confirmed yet counts as its latest.
class BoardShapes
{
    struct Known
    {
        size_t content;
        ShapePtr shape;
    };

public:
    BoardShapes(Canvas& canvas, std::shared_ptr<ShapeContext> context);

    // Gives nothing for a record that only takes its shape away. `content` is the hash of the record as it
    // came.
    ShapePtr replace(const StoredRecord& record, size_t content);
    void clear();
    void layOutAnew(QSizeF canvas);               // each at its part of a canvas that has another size now
    bool placeInGroup(ShapeRecord& member) const; // false: its group isn't drawn yet

    // A tab that is left: what lay there, to be laid back when somebody returns to it.
    struct Pile
    {
        std::vector<display::NodePtr> shapes;
        QHash<QString, Known> known;
        QHash<QString, Place> places;
        Stacking stacking;
    };
    Pile takeUp();
    void layBack(Pile pile); // on an empty canvas
    void remove(const ShapePtr& shape);

    ShapePtr find(const QString& uniqueName) const; // on the canvas itself
    ShapePtr find(const QString& uniqueName, const QString& groupName) const;
    ShapePtr findAnywhere(const QString& uniqueName) const; // in its group, too
    std::vector<ShapePtr> onCanvas() const;
    static std::vector<ShapePtr> membersOf(const display::Node& group); // in their order
    static std::vector<ShapeObjectInfo> recordsOfMembers(const display::Node& group);

    // Exactly this, and nothing newer. Without content: no such shape.
    bool shows(const QString& uniqueName, std::optional<size_t> content) const
    {
        return contentOf(uniqueName) == content;
    }
    std::optional<size_t> contentOf(const QString& uniqueName) const;
    void wrote(const ShapeRecord& record);    // the user did, and it shows already
    void confirm(const StoredRecord& record); // an own one
    bool isConfirmed(const QString& uniqueName) const
    {
        return m_places.value(uniqueName).timeStamp != Place::unconfirmed;
    }
    // For its next record. A deleted shape comes back to its place, and a new one lies on top.
    quint32 indexOf(const QString& uniqueName) const;
    void forgetPlace(const QString& uniqueName) { m_places.remove(uniqueName); }
    bool hasHeardOf(const QString& uniqueName) const { return m_places.contains(uniqueName); } // deleted, too

    // A shape lies on top while it is pressed, and a plain text while it is written.
    void hold(const QString& uniqueName) { m_held = uniqueName; }
    const QString& held() const { return m_held; }
    void write(const QString& uniqueName);
    // The finger is up, or has nothing any more. What it moved without a word to the others goes back.
    void letGo();

    std::function<void(ShapesOutterContainer&)> onBuilt; // to be listened to
    std::function<void()> onLetGo;

private:
    ShapePtr build(const StoredRecord& record, size_t content);
    void setPlace(const QString& uniqueName, const Place& place);
    void stack();           // each where it belongs among the others
    int lowest() const;     // child of the canvas that is a shape
    int firstAbove() const; // of what is no shape yet
    static int placeInGroup(const display::Node& group, double index);

    Canvas& m_canvas;
    std::shared_ptr<ShapeContext> m_context;
    QHash<QString, Known> m_known;  // members of groups too
    QHash<QString, Place> m_places; // of deleted ones, too
    Stacking m_stacking;
    QString m_held, m_written;
    OnceATurn m_stack;
    Lifetime m_life;
};

bool isEmptyText(const QString& type, const QString& shapeRatios); // a box in which nothing is written

// The record of a shape as it lies there, written by this user.
ShapeRecord recordOf(const ShapeObjectInfo& info, const QString& userId);
