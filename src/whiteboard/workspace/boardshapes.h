#pragma once

#include "drawing/shaperecord.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QHash>

// The shapes that lie on the canvas, each built from its record. A changed record replaces its shape.
//
// They are stacked by the server's time stamps, as somebody who joins later finds them: two users who draw at
// the same moment would otherwise see different things on top. What the server has not confirmed yet lies
// above the rest.
class BoardShapes
{
    struct Known
    {
        double timeStamp;
        size_t content;
        QString groupName;
    };

public:
    BoardShapes(display::Node& canvas, std::shared_ptr<ShapeContext> context)
        : m_canvas(canvas), m_context(std::move(context))
    {}

    // Without a time stamp the record is this user's own: its shape keeps its place, a new one comes on top.
    // Gives nothing for a record that only takes its shape away. `content` is the hash of the record as it
    // came.
    ShapePtr replace(const ShapeRecord& record, size_t content, std::optional<double> timeStamp);
    void clear();
    void layOutAnew(QSizeF canvas);               // each at its part of a canvas that has another size now
    bool placeInGroup(ShapeRecord& member) const; // the same, where the group is drawn already

    // A tab that is left: what lay there, to be laid back when somebody returns to it.
    struct Pile
    {
        std::vector<display::NodePtr> shapes;
        QHash<QString, Known> known;
    };
    Pile takeUp();
    void layBack(Pile pile); // on an empty canvas
    void remove(const ShapePtr& shape);

    ShapePtr find(const QString& uniqueName) const; // on the canvas itself
    ShapePtr find(const QString& uniqueName, const QString& groupName) const;
    std::vector<ShapePtr> onCanvas() const;
    static std::vector<ShapePtr> membersOf(const display::Node& group); // in their order

    // Exactly this, and nothing newer. Without content: no such shape.
    bool shows(const QString& uniqueName, std::optional<size_t> content) const;
    void wrote(const ShapeRecord& record);                              // the user did, and it shows already
    void confirm(const QString& uniqueName, double timeStamp);          // of an own record
    std::optional<double> timeStampOf(const QString& uniqueName) const; // that the server has given it

    // A shape lies on top while it is pressed.
    void hold(const QString& uniqueName) { m_held = uniqueName; }
    const QString& held() const { return m_held; }
    void letGo();

    std::function<void(ShapesOutterContainer&)> onBuilt; // to be listened to

private:
    void settle(const QString& uniqueName);
    int placeFor(double timeStamp, const QString& itself = {}) const;
    static int placeInGroup(const display::Node& group, double index);

    display::Node& m_canvas;
    std::shared_ptr<ShapeContext> m_context;
    QHash<QString, Known> m_known; // members of groups too
    QString m_held;
};

std::optional<size_t> contentOf(const ShapeRecord& record); // none when it takes its shape away

// The record of a shape as it lies there, written by this user.
ShapeRecord recordOf(const ShapeObjectInfo& info, const QString& userId);

bool isInGroup(const QString& groupName); // "noGroup" and nothing mean the canvas
