#pragma once

#include "display/input.h"
#include "display/painting.h"
#include "practice/board/boardstorage.h"
#include "whiteboard/workspace/workspace.h"

// A class in memory: boards of several users over one storage, on one clock. Calls take their time, so that
// users can act at the same moment.
class BoardClass
{
public:
    BoardClass() { write(storage.begin()); }
    void call(const QString& user, const QString& method, const ValueList& arguments)
    {
        time.post([=, this] {
            ++calls;
            write(storage.call(method, arguments, user));
        });
    }
    void write(const practice::BoardUpdates& updates)
    {
        for (const auto& update : updates) {
            std::vector<rtmp::MemoryObjects::Write> writes;
            for (const auto& change : update.changes)
                writes.push_back({change.name, change.value, !change.kept});
            objects.set(update.object, writes);
        }
    }

    ManualScheduler time;
    rtmp::MemoryObjects objects{time};
    practice::BoardStorage storage;
    int calls = 0;
};

class BoardUser : public BoardHost
{
public:
    BoardUser(BoardClass& theClass, const QString& id) : m_class(theClass), m_id(id) {}

    bool isConnected() const override { return connected; }
    void call(const QString& method, const ValueList& arguments) override
    {
        if (connected)
            m_class.call(m_id, method, arguments);
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return m_class.objects.open(name);
    }
    QString userId() const override { return m_id; }
    bool HasWrittingControl() const override { return mayWrite; }
    QString nameOf(const QString& userId) const override { return QStringLiteral("User ") + userId; }

    bool connected = true;
    bool mayWrite = true;

private:
    BoardClass& m_class;
    QString m_id;
};

// One user's canvas with his finger on it, showing tab 3.
class Board
{
public:
    Board(BoardClass& theClass, const QString& userId)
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
        finger.press(points.front(), true);
        for (const QPointF point : points)
            finger.move(point, true);
        finger.release(points.back(), true);
    }
    void tap(QPointF point) { drag({point}); }
    QString shapes() const { return canvas->describeShapes(); }
    QImage picture()
    {
        take(QStringLiteral("select")); // no frames around shapes
        return display::toImage(*canvas);
    }

    BoardUser host;
    BoardView view;
    std::shared_ptr<WorkSpace> canvas;
    display::PointerDispatcher finger{canvas};
};
