#pragma once

#include "live/livevideocontainer.h"
#include "live/makelive.h"
#include "live/publishavcom.h"
#include "practice/habits/walls.h"
#include "practice/server/audience.h"
#include "tests/classroom/practicevisit.h"
#include "tests/live/fakeengine.h"
#include "tests/session/classstory.h"
#include "tests/support/otherhabits.h"
#include "tests/support/story.h"

// A whole client in a class of the practice classroom, with cameras and voices on a fake engine. Ben is there
// too, and takes whatever the presenter offers.
struct InClass : AtThePracticeClassroom, Breakable
{
    InClass()
    {
        // The classroom opens its main connection first.
        for (auto* wire : {&mainWire, &streamingWire}) {
            wire->onAccept = [this](auto transport) { room.accept(std::move(transport)); };
            practice::standBefore(*wire, room.school().wall);
        }
        platform.connections = [this, isMain = true]() mutable {
            return rtmp::makeConnection(
                outside.time, (std::exchange(isMain, false) ? mainWire : streamingWire).connector());
        };
        ben.offers = practice::Classmate::Offers::Accept;
    }
    ~InClass() override { program.view.reset(); }

    void enterAsPresenter() { enter(room.presenterLink(), windows); }
    void enterAsAttendee() { enter(room.attendeeLink(), windows); }
    // Each step of a scenario ends with it.
    void wait(Scheduler::Duration time = 1s)
    {
        endStep();
        outside.time.advance(time);
        beginStep();
    }
    void loseConnection()
    {
        for (auto* wire : {&mainWire, &streamingWire})
            wire->drop();
        outside.time.advance(20s);
    }
    static constexpr int waysToBreak = waysToLoseWires + 1;
    void goElsewhere() override { takeHabits(room.school().habits); }
    void goBehind(practice::Wall wall) override { room.school().wall = wall; }
    void fallSilent(int way) override { letWiresFallSilent(mainWire, streamingWire, way); }
    void breakConnection(int way) override { loseWires(outside.time, mainWire, streamingWire, way); }
    void describe(Outcome& outcome) override
    {
        outside.time.advance(15s);
        describeClient(outcome, GlobalInfo::getInstance(), controls());
        describeServer(outcome, room);
        const ControlBar& bar = *view().bar();
        outcome.add("switches", {bar.togBttnVideo.shown, bar.togBttnVideo.selected, bar.togBttnAudio.shown,
                                 bar.togBttnAudio.selected});
        outcome.add("alert", {program.alert.isOpen() ? program.alert.message() : QString()});
        outcome.add("sends",
                    {sent(), int(engine.runningCameras.size()), int(engine.runningMicrophones.size())});
        VideoRoster& roster = video().roster();
        outcome.add("videos", {roster.numAllVideos(), roster.isInsetShown(), roster.isMaximized()});
        if (view().container()->panels.videoContainer.isShown())
            outcome.add("large",
                        {roster.big()->name(), roster.big()->isPaused(), roster.big()->stoppedText()});
        QStringList received;
        for (const auto* player : engine.players)
            received.append(player->name.section(u'_', 0, 0) +
                            (player->wantsVideo ? u" seen"_s : u" heard"_s));
        outcome.addInAnyOrder(received);
    }

    LiveVideoContainer& video()
    {
        return static_cast<LiveVideoContainer&>(*view().container()->panels.videoContainer);
    }
    IPublisher& publisher() { return *view().container()->panels.pbCom; }
    ControlsLayer& controls() { return ControlsLayer::getInstance(); }

    void joinBen()
    {
        ben.join(room.attendeeLink(), u"Ben"_s);
        wait();
    }
    // The presenter, where the client is an attendee.
    void joinPetra()
    {
        petra.join(room.presenterLink(), u"Petra"_s);
        wait();
    }
    // About camera and voice of the client's user.
    void petraSays(const QString& call) { petraSays(call, GlobalInfo::getInstance().UserID); }
    void petraSays(const QString& call, int userId)
    {
        petra.call(call, {Record{{u"clientID"_s, userId},
                                 {u"controlType"_s, "video"},
                                 {u"isTransferControl"_s, "true"},
                                 {u"audioStatus"_s, "audioUnMuted"},
                                 {u"videoStatus"_s, "videoStarted"}},
                          QString()});
        wait();
    }
    // She offers camera and voice, and the client's user takes them.
    void takeOffer()
    {
        insist([] { return GlobalInfo::getInstance().HasVideoControl; },
               [this] {
                   petraSays(u"RequestVideoControlAccess"_s);
                   view().acceptor()->accept();
                   wait();
               });
    }
    QString sent() const // by the client
    {
        QStringList what;
        for (const auto* sender : engine.senders) {
            if (sender->camera)
                what.append(u"camera"_s);
            if (sender->microphone)
                what.append(u"voice"_s);
        }
        return what.join(u' ');
    }

    // The presenter gives him camera and voice, or the voice alone.
    void offerTo(int userId, const QString& type = u"video"_s)
    {
        const bool isVideo = type == "video"_L1;
        insist([&] { return room.findOnline(QString::number(userId))->controls.contains(type); },
               [&] {
                   controls().requestVideoControlAccessFromAttendee(
                       Record{{u"clientID"_s, userId},
                              {u"controlType"_s, type},
                              {u"isTransferControl"_s, "true"},
                              {u"audioStatus"_s, "audioUnMuted"},
                              {u"videoStatus"_s, isVideo ? "videoStarted" : ""}});
                   wait();
               });
    }

    rtmp::MemoryWire mainWire{outside.time, 20ms}, streamingWire{outside.time, 20ms};
    practice::Classmate petra{
        outside.time, {.http = room.http(), .media = room.connector(), .habits = room.school().habits}};
    FakeEngine engine;
    ClassroomWindows windows = withLiveWindows({}, engine);
};
