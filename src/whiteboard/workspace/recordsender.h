#pragma once

#include "drawing/shaperecord.h"
#include "whiteboard/workspace/boardhost.h"
#include "whiteboard/workspace/unconfirmed.h"

#include <QHash>

class BoardShapes;

// Sends shapes to the others. The server stores each record and announces it to everybody, this user
// included.
class RecordSender
{
public:
    RecordSender(BoardHost& host, const BoardShapes& shapes) : m_host(host), m_shapes(shapes) {}

    // While the connection is known to be lost the record is dropped. `point` is that of a growing stroke,
    // x:y. Gives the record as the others read it: that is what this user has to see, too.
    ShapeRecord createShapeFso(const QString& action, const ShapeRecord& record, const QString& point = {});

    // Whether nothing newer of this user is on its way for the shape.
    bool isLatest(const ShapeRecord& echo) const;

    Unconfirmed unconfirmed;

    // Travel behind every record and tell what was done; each send leaves them to the next.
    QString updateAction;
    QString updateValue;

private:
    BoardHost& m_host;
    const BoardShapes& m_shapes;
    QHash<QString, size_t> m_sent; // by unique name
};
