/*
 * Sets up a test in which the live program talks to a practice room in memory. A link is first
 * resolved through the room's web service into a Record, with which the program enters the class.
 * The program, the room and the second person, ben, run on the clock of one PracticePlatform, so
 * nothing moves until a test advances or settles it.
 */
#pragma once

#include "practice/classmate/classmate.h"
#include "practice/machine/practiceplatform.h"
#include "tests/classroom/liveprogram.h"

#include <gtest/gtest.h>

// The live class against a real media server and web service, all in memory and on one clock.
struct AtThePracticeClassroom : testing::Test
{
    // Runs before the members are destroyed, so that a view left just now is released while its
    // program still exists.
    ~AtThePracticeClassroom() override { outside.time.settle(); }

    // What the entry screens make of a link.
    Record resolve(const QString& link)
    {
        XmlNode answer;
        room.http().sendDetached({.method = HttpRequest::Post,
                                  .url = QUrl(u"http://127.0.0.1/RestService.ashx?method=resolveurl"_s),
                                  .form = {{u"cu"_s, link}, {u"rr"_s, u"1"_s}}},
                                 [&](const HttpReply& reply) { answer = XmlNode::read(reply.body).value(); });
        // The reply is written into answer by reference, so the request has to finish before it is
        // read and before this method returns.
        outside.time.settle();
        const XmlNode found = answer.child("resolveurl").child("rl").child("rc");
        Record record;
        // Pairs the short element names of the reply with the record's field names. The first
        // entry spells out std::pair because the type of the list is deduced from it.
        for (const auto& [field, name] : {std::pair{"sc", u"sessionId"},
                                          {"tl", u"sessionTitle"},
                                          {"ut", u"userType"},
                                          {"ip", u"ip"},
                                          {"p2p", u"p2p"},
                                          {"pn", u"pool"},
                                          {"a", u"accountNo"},
                                          {"uc", u"userCode"},
                                          {"sd", u"staticId"},
                                          {"u", u"isUpdated"},
                                          {"nm", u"name"}})
            record.set(name, found.child(field).text());
        return record;
    }
    void enter(const QString& link, const ClassroomWindows& windows = {})
    {
        program.enter(resolve(link), windows);
        // Time for the view to load and connect, so a test can look at its state at once.
        outside.time.advance(3s);
    }
    // Valid between enter and leaving; after that program.view is null.
    VirtualClassView& view() { return *program.view; }
    practice::Lesson& addLesson(std::chrono::seconds toStart)
    {
        // The start is relative to the practice clock: 5min becomes 300 seconds from now. The room
        // then switches to this lesson, so links taken afterwards lead to it.
        auto& lesson = room.school().addLesson({.title = u"Geometry"_s,
                                                .presenter = u"Petra Stone"_s,
                                                .start = outside.time.wallClock().addSecs(toStart.count())});
        room.use(lesson);
        return lesson;
    }

    // The order of these members matters: room and platform refer into outside, and program and
    // ben are built on them. Destruction runs the other way, so outside goes last.
    PracticePlatform outside;
    practice::PracticeRoom& room = outside.room;
    Platform& platform = outside.platform;
    LiveProgram program{platform};
    practice::Classmate ben{outside.time,
                            {.http = room.http(), .media = room.connector(), .habits = room.school().habits}};
};
