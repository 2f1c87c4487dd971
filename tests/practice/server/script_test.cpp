#include "practice/classmate/script.h"
#include "visit.h"

namespace {

Script read(const char* text)
{
    QString problem;
    const auto script = Script::read(QString::fromUtf8(text), problem);
    EXPECT_TRUE(script) << problem.toStdString();
    return script.value_or(Script());
}

} // namespace

TEST_F(InClass, aClassmateDrawsOnceItMay)
{
    const auto board = petra.mate.main().sharedObject(u"tab_0"_s);
    QStringList seen;
    board->onSync = [&](const rtmp::Sync& sync) {
        for (const auto& change : sync.changes) {
            const auto shape = readStoredRecord(board->value(change.slot).toText());
            ASSERT_TRUE(shape) << change.slot.toStdString();
            seen.append(shape->action + u' ' + shape->type + u' ' + shape->start + u' ' + shape->end);
        }
    };
    ScriptRunner runner(time, ann.mate, room.http());
    runner.run(read("shape rectangle 0,0 10,10  # not allowed yet\n"
                    "take writing\n"
                    "stroke freehand 10,20 30,20 30,60\n"
                    "shape ellipse 100,100 200,150\n"
                    "move 5,-5\n"
                    "pointer 7,8\n"
                    "remove\n"));
    bool done = false;
    runner.onDone = [&] { done = true; };
    time.advance(5s);
    EXPECT_TRUE(done);
    EXPECT_EQ(seen,
              QStringList({u"draw freehand 10:20 "_s, u"move freehand 30:20 "_s, u"move freehand 30:60 "_s,
                           u"done freehand 10:20 30:60"_s, u"addTimeStamp ellipse 100:100 200:150"_s,
                           u"update ellipse 105:95 205:145"_s, u"pmove pointer 7:8 17:18"_s,
                           u"delete ellipse 105:95 205:145"_s}));
}

TEST(Script, namesTheLineThatMakesNoSense)
{
    for (const char* text : {"wait 1\nfly", "wait 1\nstroke freehand 1,2", "wait 1\nshape rectangle 1,2 3;4",
                             "wait 1\nhand sideways"}) {
        QString problem;
        EXPECT_FALSE(Script::read(QString::fromUtf8(text), problem)) << text;
        EXPECT_THAT(problem.toStdString(), testing::StartsWith("Line 2")) << text;
    }
}
