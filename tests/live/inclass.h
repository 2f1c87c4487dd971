#pragma once

#include "live/livevideocontainer.h"
#include "live/makelive.h"
#include "live/publishavcom.h"
#include "tests/classroom/practicevisit.h"
#include "tests/live/fakeengine.h"

// A whole client in a class of the practice classroom, with cameras and voices on a fake engine. Ben is there
// too, and takes whatever the presenter offers.
struct InClass : AtThePracticeClassroom
{
    InClass()
    {
        addLiveWindows(windows, engine);
        ben.offers = practice::Classmate::Offers::Accept;
    }
    ~InClass() override { program.view.reset(); }

    void enterAsPresenter() { enter(room.presenterLink(), windows); }
    void enterAsAttendee() { enter(room.attendeeLink(), windows); }
    void wait(Scheduler::Duration time = 1s) { outside.time.advance(time); }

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
        controls().requestVideoControlAccessFromAttendee({{u"clientID"_s, userId},
                                                          {u"controlType"_s, type},
                                                          {u"isTransferControl"_s, "true"},
                                                          {u"audioStatus"_s, "audioUnMuted"},
                                                          {u"videoStatus"_s, isVideo ? "videoStarted" : ""}});
        wait();
    }

    FakeEngine engine;
    ClassroomWindows windows;
};
