#pragma once

#include "base/value.h"
#include "drawing/shaperecord.h"
#include "practice/habits/habits.h"

#include <QMap>
#include <QPointF>
#include <QSet>
#include <functional>

namespace practice {

// What one call changes in one shared object. It goes to every client in ONE message, the caller included:
// boards drift apart when changes are split or merged.
struct BoardUpdate
{
    struct Slot
    {
        QString name;
        Value value;       // undefined: the slot goes
        bool kept = false; // only for clients that open the object later; nobody else is told
    };
    QString object; // persistent
    std::vector<Slot> changes;
};
using BoardUpdates = std::vector<BoardUpdate>;

// The whiteboards of one class on the server's side: which shared-object slots a client's call changes. Holds
// no connection and no shared object.
class BoardStorage
{
public:
    explicit BoardStorage(const Habits& habits = Habits::none()) : m_habits(habits) {}

    static bool handles(const QString& method); // "TabCreation.vantel7_0.…"

    // A class starts with one empty board. To be stored before the first client opens an object.
    BoardUpdates begin();

    // `caller` is the user of the connection that the call came over. Calls that pretend to be somebody
    // else's, and those that make no sense, change nothing.
    BoardUpdates call(const QString& method, const ValueList& arguments, const QString& caller);

    // Who leaves in the middle of a stroke has finished it: else it would hang on every board for ever.
    BoardUpdates leave(const QString& user);

    // Asked with the caller's id. Say yes for some seconds after writing control was taken away, since the
    // client ends a running stroke right after that.
    std::function<bool(const QString& user)> mayWrite = [](const QString&) { return true; };

    // For writers that are no client: the stored shape, to be changed and written as somebody's.
    std::optional<StoredRecord> shape(int tab, const QString& uniqueName) const;
    BoardUpdates write(const ShapeRecord& record, const QString& action);

private:
    struct Stroke // in progress
    {
        ShapeRecord record;
        std::vector<QPointF> points;
        std::vector<QPointF> ratioPoints; // on slides, whose size each client chooses for itself
        QString pointText;
    };
    using StrokeKey = std::pair<QString, QString>; // object, unique name

    BoardUpdates plotShape(const ValueList& arguments, const QString& caller);
    BoardUpdates plotStroke(const ValueList& arguments, const QString& caller);
    BoardUpdates plotTab(const ValueList& arguments, const QString& caller);
    BoardUpdates scroll(const ValueList& arguments, const QString& caller);
    BoardUpdates draw(const StrokeKey& key, const ShapeRecord& record, const ValueList& arguments);
    BoardUpdates extend(const StrokeKey& key, const ShapeRecord& record, const ValueList& arguments);
    BoardUpdates finish(const StrokeKey& key, ShapeRecord record);
    BoardUpdate store(const QString& object, const ShapeRecord& record, const QString& sent,
                      const QString& action);
    BoardUpdates take(const QString& method, const ValueList& arguments, const QString& caller);
    BoardUpdates gathered(BoardUpdates updates);
    qsizetype followers(const BoardUpdate& update) const;

    struct Shape
    {
        StoredRecord record;
        qsizetype size = 0; // as it was sent
    };
    const Habits& m_habits;
    QMap<QString, QMap<QString, Shape>> m_shapes; // by object and slot
    qsizetype m_size = 0;                         // of all shapes
    QMap<StrokeKey, Stroke> m_strokes;
    QSet<int> m_deletedTabs;
    double m_timeStamp = 0;
    BoardUpdate m_held; // goes into one message with the next ones
    qsizetype m_awaited = 0;
};

} // namespace practice
