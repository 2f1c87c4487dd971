#pragma once

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "scriptedplayer.h"
#include "scriptedservice.h"
#include "shell/texts.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace mediaplayer;
using testing::ElementsAre;
using testing::IsEmpty;

// A player as a window has it, on a media server and a film that the test plays.
class DisplayBench : public testing::Test
{
protected:
    DisplayBench()
    {
        comp.setHasWritingControl(true);
        comp.setUserType(u"p"_s);
        hear([](const events::Seek& event) { return QString::number(event.second); });
        hear([](const events::MediaActionChange& event) { return event.action; });
        hear([](const events::ProgUpdate& event) { return u"%1/%2"_s.arg(event.second).arg(event.total); });
        hear([](const events::VolUpdate& event) { return event.state; });
        hear([this](const events::VidEnd&) { return comp.currentLabel; });
        hear([](const events::FileAdded& event) { return event.film.label; });
        hear([this](const events::PlayStart&) { return comp.currentUrl; });
        hear([this](const events::ClosePlayer&) {
            return comp.controls()->isPaused() ? u"paused"_s : u"on"_s;
        });
    }

    static inline const QString talk = u"rtmp://media.test/cfx/st/mp4:Talk.mp4"_s;
    void open(const QString& address = talk, const QString& type = u"mp4"_s)
    {
        comp.playMedia(address, u"wp"_s, u"Our talk"_s, type);
        connection().accept();
        fake.time.settle();
    }
    void openAndStart(double seconds = 60)
    {
        open();
        film().start(seconds);
        heard.clear();
    }
    void playTo(double second) // from where it is, as time passes
    {
        while (film().at < Scheduler::Duration(int(second * 1000))) {
            film().at += 100ms;
            fake.time.advance(100ms);
        }
    }
    FakeServer::Connection& connection() { return *fake.media.connections.back(); }
    ScriptedPlayer& film() { return *engine.playing; }
    QString time() { return comp.controls()->currentTime() + u'/' + comp.controls()->totalTime(); }

    FakePlatform fake;
    ScriptedEngine engine;
    Platform platform{fake.time,   fake.http,     fake.stores,        fake.device,
                      fake.system, fake.settings, fake.media.maker(), engine};
    CommonEventDispatcher reports;
    ScriptedService* service = nullptr; // none while it plays nothing
    DisplayComp comp{{platform, Texts::bundle(), reports,
                      [this](const QString&) { return std::make_unique<ScriptedService>(service); }}};
    QStringList heard;

private:
    template <class Function>
    void hear(Function describe)
    {
        hear(std::function(describe));
    }
    template <class Event>
    void hear(std::function<QString(const Event&)> describe)
    {
        comp.on<Event>(&comp, [=, this](const Event& event) {
            heard.append(QLatin1String(Event::name) + u' ' + describe(event));
        });
    }
};
