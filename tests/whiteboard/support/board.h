#pragma once

#include "display/keyboard.h"
#include "display/painting.h"
#include "drawing/ratios.h"
#include "practice/board/memoryclass.h"
#include "whiteboard/workspace/workspace.h"

#include <QRegularExpression>

// Who comes back counts on, and so does who draws again what was lost on its way.
inline const QRegularExpression shapeNames(QStringLiteral("\\b\\d+_\\d+"));

// As another client does it: each member is sent as a shape of the canvas first, and the group goes last.
inline QStringList dissolve(practice::MemoryClass& all, const ShapesOutterContainer& group)
{
    QStringList names;
    for (const ShapeObjectInfo& member : BoardShapes::recordsOfMembers(group)) {
        ShapeRecord free = recordOf(member, QStringLiteral("9"));
        const QPointF start = *member.startPoint + group.position(),
                      end = *member.endPoint + group.position();
        free.groupName = QStringLiteral("noGroup");
        free.start = pointText(start);
        free.end = pointText(end);
        free.shapeRatios = ratios::generate(free.type, start, end, {{1600, 1600}}, free.shapeRatios);
        all.write(all.storage.write(free, QStringLiteral("add")));
        names.append(free.uniqueName);
    }
    ShapeRecord gone = recordOf(*group.shapeInfo, QStringLiteral("9"));
    gone.deleted = QStringLiteral("true");
    all.write(all.storage.write(gone, QStringLiteral("delete")));
    return names;
}

// As an older client does it, whose records tell the place among all that lies on its canvas.
inline void bringToFront(practice::MemoryClass& all, const ShapesOutterContainer& shape)
{
    ShapeRecord record = recordOf(*shape.shapeInfo, QStringLiteral("9"));
    record.index = quint32(shape.parent()->childCount() - 1);
    all.write(all.storage.write(record, QStringLiteral("update")));
}

// One user's canvas with his finger on it, showing tab 3.
class Board
{
public:
    Board(practice::MemoryClass& theClass, const QString& userId)
        : host(theClass, userId), canvas(std::make_shared<WorkSpace>(host, theClass.time, view))
    {
        open(3);
    }

    void open(int tab)
    {
        canvas->removeStageEventListeners();
        canvas->clear();
        view.name = QStringLiteral("content_") + QString::number(tab);
        view.size = {800, 600};
        view.contentSize = canvas->size();
        canvas->createSyncMethod(quint32(tab));
    }
    // The connection is lost and found, as the window around the canvas takes it.
    void loseConnection()
    {
        practice::MemoryClass& all = host.theClass();
        host.connected = false;
        canvas->disconnectFso();
        all.write(all.storage.leave(host.userId()));
        all.time.advance(3s);
        host.connected = true;
        host.newLine();
        open(view.name.section(u'_', 1).toInt());
        all.time.advance(1s);
    }
    void take(const QString& tool)
    {
        canvas->shapeContext().ShapeToDraw = tool;
        canvas->toolChange();
    }
    void draw(const std::vector<QPointF>& points)
    {
        take(QStringLiteral("freehand"));
        drag(points);
    }
    void drag(const std::vector<QPointF>& points)
    {
        keyboard.beginPress();
        finger.press(points.front(), true);
        keyboard.endPress();
        for (const QPointF point : points)
            finger.move(point, true);
        finger.release(points.back(), true);
    }
    void tap(QPointF point) { drag({point}); }
    // Control stays down until it is released.
    bool press(int key, const QString& text = {})
    {
        if (key == Qt::Key_Control)
            finger.modifiers = Qt::ControlModifier;
        return keyboard.press(key, text, finger.modifiers);
    }
    void releaseControl() { finger.modifiers = {}; }
    void command(int key) { keyboard.press(key, {}, Qt::ControlModifier); }
    void type(const QString& text)
    {
        for (const QChar letter : text)
            press(letter.toUpper().unicode(), letter);
    }
    QString shapes() const { return canvas->describeShapes(); }
    QImage picture()
    {
        take(QStringLiteral("select")); // no frames around shapes
        return display::toImage(*canvas);
    }

    practice::MemoryUser host;
    BoardView view;
    std::shared_ptr<WorkSpace> canvas;
    display::PointerDispatcher finger{canvas};
    display::Keyboard keyboard{canvas};
};
