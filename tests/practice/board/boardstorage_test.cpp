/*
 * Checks what the board's storage makes of the drawing calls of clients. A test fills one record,
 * send() passes it on as a client's call, and the changes that come back are gathered in
 * slotValues, so that stored() can read the record as other clients would get it. Strokes pass
 * through several calls: points are streamed into a slot of their own and become part of the
 * record when the stroke is done or its author leaves. The habits, which a test may switch after
 * the storage is built, change how times, deletions and groups are treated.
 */
#include "practice/board/boardstorage.h"

#include "drawing/ratios.h"
#include "practice/board/sampler.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace practice;

namespace {

const QString shapes = u"TabCreation.vantel7_0.PlotShapesFso"_s;
const QString strokes = u"TabCreation.vantel7_0.PlotFreehandFso"_s;

class StoredBoard : public testing::Test
{
protected:
    StoredBoard()
    {
        record.userId = u"7"_s;
        // The number at the end decides the tab: content_3 is stored in the object tab_3. The
        // unique name 7_1 gives the slot s_7_1.
        record.parentId = u"content_3"_s;
        record.uniqueName = u"7_1"_s;
        record.start = u"10:20"_s;
        record.end = u"110:70"_s;
    }
    // The caller is passed twice, as an argument of the call and as the user who makes it, so
    // another caller tries to write a record that user 7 owns.
    BoardUpdates send(const QString& action, const QString& point = {}, const QString& caller = u"7"_s)
    {
        const bool stroke = isStroke(record.type);
        ValueList arguments = {writeRecord(record),
                               record.uniqueName,
                               action,
                               record.type,
                               point,
                               caller,
                               record.parentId,
                               u""_s,
                               u""_s};
        // The stroke call takes ten arguments, one more than the call for shapes.
        if (stroke)
            arguments.push_back(u""_s);
        const BoardUpdates updates = storage.call(stroke ? strokes : shapes, arguments, caller);
        for (const auto& update : updates) {
            EXPECT_EQ(update.object, u"tab_3"_s);
            // Later values replace earlier ones, so the map holds the latest state of each slot.
            // An undefined value means that the slot was emptied.
            for (const auto& change : update.changes)
                slotValues[change.name] = change.value;
        }
        return updates;
    }
    // This reads the slot of 7_1 only and needs a readable record there, because the result is
    // dereferenced unchecked.
    StoredRecord stored() const { return *readStoredRecord(slotValues[u"s_7_1"_s].toText()); }

    Habits habits;
    // The storage is built from habits, which therefore has to be declared before it.
    BoardStorage storage{habits};
    ShapeRecord record;
    QMap<QString, Value> slotValues;
};

} // namespace

TEST_F(StoredBoard, keepsARecordWithItsActionAndTheOrderOfStoring)
{
    record.type = u"rectangle"_s;
    double last = 0;
    // The last round stores a deleted shape again. Without other habits a deletion keeps the
    // record and marks it, and every action gets a later time than the one before.
    for (const QString& action : {u"addTimeStamp"_s, u"update"_s, u"delete"_s, u"addTimeStamp"_s}) {
        record.deleted = action == "delete"_L1 ? u"true"_s : u"false"_s;
        send(action);
        EXPECT_EQ(stored().action, action);
        EXPECT_EQ(stored().deleted, record.deleted);
        EXPECT_GT(stored().timeStamp, last);
        last = stored().timeStamp;
    }
}

TEST_F(StoredBoard, hasOtherHabits)
{
    habits.takeAll();
    record.type = u"rectangle"_s;
    send(u"addTimeStamp"_s);
    const double first = stored().timeStamp;
    send(u"update"_s);
    // With these habits an update keeps the time of the first storing, and a deletion empties the
    // slot instead of marking the record.
    EXPECT_EQ(stored().timeStamp, first);
    record.deleted = u"true"_s;
    send(u"delete"_s);
    EXPECT_TRUE(slotValues[u"s_7_1"_s].isUndefined());

    record.deleted = u"false"_s;
    record.type = u"group"_s;
    record.members = u"7_2,7_3,"_s;
    EXPECT_TRUE(send(u"addTimeStamp"_s).empty()) << "it waits for its members";
    record.type = u"rectangle"_s;
    record.members = u"Empty"_s;
    // The record takes the name 7_2 and its old name 7_1 becomes the name of its group. The member
    // is held back as well, because 7_3 is still to come.
    record.groupName = std::exchange(record.uniqueName, u"7_2"_s);
    EXPECT_TRUE(send(u"addTimeStamp"_s).empty());
    record.uniqueName = u"7_3"_s;
    const auto updates = send(u"addTimeStamp"_s);
    ASSERT_EQ(updates.size(), 1u);
    ASSERT_EQ(updates[0].changes.size(), 3u);
    // The last member releases all three in one update, with the group at the end, after the
    // members it refers to.
    EXPECT_EQ(updates[0].changes[2].name, u"s_7_1"_s);
}

TEST_F(StoredBoard, refusesWhatIsNotTheCallers)
{
    record.type = u"rectangle"_s;
    EXPECT_TRUE(send(u"addTimeStamp"_s, {}, u"8"_s).empty());
    // Even the owner of a record is refused when mayWrite says no.
    storage.mayWrite = [](const QString& user) { return user != u"7"_s; };
    EXPECT_TRUE(send(u"addTimeStamp"_s).empty());
    storage.mayWrite = [](const QString&) { return true; };
    record.parentId = u"content_x"_s;
    EXPECT_TRUE(send(u"addTimeStamp"_s).empty());
    // A lone separator and far too few arguments have to give an empty result, not a read past the
    // end.
    EXPECT_TRUE(storage.call(shapes, {u"²"_s}, u"7"_s).empty());
}

TEST_F(StoredBoard, turnsTheStreamedPointsIntoTheFinishedStroke)
{
    record.type = u"freehand"_s;
    send(u"draw"_s, u"10:20"_s);
    EXPECT_EQ(stored().action, u"draw"_s);
    send(u"m"_s, u"110:70"_s);
    EXPECT_EQ(stored().action, u"move"_s);
    // The streamed points are joined in a slot of their own, m7_1, while the record itself only
    // changes its action to "move".
    EXPECT_EQ(slotValues[u"m7_1"_s], Value(u"10:20;110:70"_s));

    // The four ratios are followed by the centre 60:45 and the size 100:50. Points are stored
    // relative to these: 10:20 becomes (10-60)/100 and (20-45)/50, both -0.5, and 110:70 becomes
    // 0.5 twice.
    record.shapeRatios = u"0.1~&~0.2~&~0.3~&~0.4~&~:60:45:100:50:"_s;
    send(u"done"_s);
    EXPECT_EQ(stored().shapeRatios, u"0.1~&~0.2~&~0.3~&~0.4~&~-0.5000:-0.5000;0.5000:0.5000;"_s);
    EXPECT_TRUE(slotValues[u"m7_1"_s].isUndefined());

    record.shapeRatios = stored().shapeRatios;
    send(u"update"_s);
    EXPECT_EQ(stored().shapeRatios, record.shapeRatios) << "a finished stroke that moved keeps its points";
}

TEST_F(StoredBoard, finishesTheStrokeOfWhoLeaves)
{
    record.type = u"freehand"_s;
    send(u"draw"_s, u"160:320"_s);
    send(u"m"_s, u"480:640"_s);
    EXPECT_TRUE(storage.leave(u"8"_s).empty());
    const auto updates = storage.leave(u"7"_s);
    ASSERT_EQ(updates.size(), 1u);
    const auto last = *readStoredRecord(updates[0].changes[0].value.toText());
    EXPECT_EQ(last.action, u"done"_s);
    EXPECT_EQ(last.end, u"480:640"_s);
    // Nobody sent ratios here, so they come from the points: 160, 320, 480 and 640 divided by
    // 1600. The centre is 320:480 and the size 320:320, which puts the two points at -0.5 and 0.5.
    EXPECT_EQ(last.shapeRatios, u"0.100~&~0.200~&~0.300~&~0.400~&~-0.5000:-0.5000;0.5000:0.5000;"_s);
    // The stroke is finished by now, so leaving again has nothing to write.
    EXPECT_TRUE(storage.leave(u"7"_s).empty());
}

TEST_F(StoredBoard, writesATabAndItsSelectionInOneUpdate)
{
    const auto updates =
        storage.call(u"TabCreation.vantel7_0.PlotTabFso"_s,
                     {u"²7²wb²4²WhiteBoard 5²16777215²false²"_s, 4, 4, u"a"_s, u"1:f,2:d,3:rw"_s, u"wb"_s,
                      u"somePath"_s, u"none"_s, u"noId"_s, u"noName"_s, u"-1"_s, u"-1"_s, u"-1"_s, u"-1"_s},
                     u"7"_s);
    ASSERT_EQ(updates.size(), 1u);
    ASSERT_EQ(updates[0].changes.size(), 2u);
    // The tab number 4 is added to 100000 for the slot name. The second, third and fourth
    // arguments go into the selection, and the later ones are appended to the tab's own text.
    EXPECT_EQ(updates[0].changes[0].name, u"tab100004"_s);
    EXPECT_EQ(
        updates[0].changes[0].value,
        Value(
            u"²7²wb²4²WhiteBoard 5²16777215²false²1:f,2:d,3:rw²wb²somePath²none²noId²noName²-1²-1²-1²-1²"_s));
    EXPECT_EQ(updates[0].changes[1].value, Value(u"²4²4²a²"_s));
}

TEST(Sampler, givesRecordsThatOthersCanRead)
{
    BoardStorage storage;
    const auto updates = sampler(storage, 1, {u"http://127.0.0.1/a.png"_s});
    EXPECT_GT(updates.size(), 40u);
    const auto rectangle = storage.shape(1, u"900_1"_s);
    ASSERT_TRUE(rectangle);
    EXPECT_EQ(rectangle->shapeRatios, u"0.038~&~0.038~&~0.106~&~0.094"_s);
}
