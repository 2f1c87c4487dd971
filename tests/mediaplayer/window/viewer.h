/*
 * Puts together one person's whole machine in memory: a wire to the practice room, a classmate who
 * joins over it, and a media layer with its window frame. Joining and losing the connection are
 * passed from the classmate to the player, whose events in turn show, hide or maximize the frame.
 * The player asks back through Host for rights, clock and shared objects, and Host answers from
 * the viewer's present state. Tests act through the player, advance the scheduler they share with
 * it, and then compare describe() and place().
 */
#pragma once

#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/window/medialayer.h"
#include "practice/classmate/classmate.h"
#include "practice/server/films.h"
#include "practice/server/practiceroom.h"
#include "shell/texts.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Somebody before a shared player in a class of the practice classroom, with all that belongs to his machine.
class Viewer
{
public:
    Viewer(ManualScheduler& scheduler, practice::PracticeRoom& practiceRoom, const QString& link,
           const QString& name, std::chrono::milliseconds latency = 20ms)
        : time(scheduler), room(practiceRoom), wire(scheduler, latency),
          mate(scheduler, {room.http(), wire.connector()}), m_link(link), m_name(name)
    {
        // The wire's far end is handed to the room, which owns it from then on.
        wire.onAccept = [this](auto transport) { room.accept(std::move(transport)); };
        frame.setSurroundings({1000, 700});
        frame.hideWindowBox();
        // As the classroom does it.
        player.on<CloseMediaPlayer>(m_life, [this] { frame.hideWindowBox(); });
        player.on<ChangePlayerIndexToBottom>(m_life, [this] { frame.hideWindowBox(); });
        player.on<MaxmizeMediaPlayer>(m_life, [this] {
            frame.showWindowBox();
            // The event may come for a frame that is maximized already, and maximizeWindow() is
            // called only on one that isn't.
            if (!frame.isMaximized())
                frame.maximizeWindow();
        });
        mate.onJoined = [this] { player.joined(); };
        mate.onOut = [this](const QString& reason) {
            // Reasons are added up over several losses, so a failing test can print them all.
            why += reason;
            player.connectionLost();
        };
        // Comes last, as the hooks above must be in place before the connection answers.
        enter();
    }

    // Also the way back after a loss: the same player goes on with what it knew, while a new
    // Viewer begins with nothing.
    void enter() { mate.join(m_link, m_name); }
    void turn() { frame.setSurroundings(frame.surroundings().transposed()); } // his tablet
    bool isIn() const { return mate.isIn(); }
    mediaplayer::DisplayComp& screen() { return *player.player(); }
    void open(const char* film)
    {
        for (const auto& file : practice::Films::files()) {
            // The title has to match exactly, read as UTF-8; for one that isn't among the films
            // nothing is opened.
            if (file.title == QString::fromUtf8(film))
                player.addFileFromContentLibrary({file.title, file.type.toLower(), file.path});
        }
    }
    bool isPaused() { return screen().controls()->isPaused(); }
    // What its picture shows, in seconds.
    double place()
    {
        // The time is read from the image itself, so this is what is really seen and not what the
        // player believes: 12340 ms give 12.34. Without a picture, or without a time in it, the
        // result is -1, and two viewers who both see nothing agree.
        media::Picture* const picture = screen().screen()->picture();
        const auto shown = picture ? media::StandIns::readTime(picture->image()) : std::nullopt;
        return shown ? *shown / 1000. : -1;
    }
    // What lies under a hand.
    bool hasButtons() { return player.isOpen() && frame.isShown(); }
    // The order counts: screen() follows a pointer, so isOpen() is asked first.
    bool hasControls() { return hasButtons() && screen().controls()->isEnabled(); }

    // All that is the same for everybody, but for the place in the film.
    QString describe()
    {
        if (!player.isOpen())
            return u"no player"_s;
        const bool film = !screen().currentUrl.isEmpty();
        QStringList films;
        for (const auto& entry : screen().playListCollection())
            films.append(entry.label);
        // Sorted, since the order of the list isn't part of the comparison.
        films.sort();
        // Only what follows the last slash of the address is kept, as in "Tides, Volcanoes;
        // flv:Tides playing shown". With no film that part is empty and two spaces remain before
        // "paused". All values go into one arg() call, so a percent sign in a title isn't taken
        // for a place to fill.
        return u"%1; %2 %3%4%5%6"_s.arg(films.join(u", "_s), screen().currentUrl.section(u'/', -1),
                                        isPaused() ? u"paused"_s : u"playing"_s,
                                        film && screen().controls()->isMuted() ? u" muted"_s : u""_s,
                                        frame.isShown() ? u" shown"_s : u""_s,
                                        frame.isShown() && frame.isMaximized() ? u" maximized"_s : u""_s);
    }

    ManualScheduler& time;
    practice::PracticeRoom& room;
    rtmp::MemoryWire wire;
    practice::Classmate mate;
    QStringList log;
    QString why;
    double clockError = 0; // ms, of his time of the class

private:
    // Keeps only a reference and looks things up at each call, so a grant, a loss or a new
    // clockError counts from the next question on.
    struct Host final : mediaplayer::MediaHost
    {
        explicit Host(Viewer& viewer) : m_viewer(viewer) {}
        const mediaplayer::DisplayComp::Uses& display() const override { return m_viewer.m_uses; }
        std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
        {
            // Null while he is out, when there is no connection to take it from.
            return m_viewer.isIn() ? m_viewer.mate.main().sharedObject(name) : nullptr;
        }
        int userId() const override { return m_viewer.mate.id(); }
        bool isPresenter() const override { return m_viewer.mate.self().text(u"userType") == "p"_L1; }
        bool hasWritingControl() const override { return m_viewer.mate.mayWrite(); }
        double classTime() const override
        {
            // With clockError set to minus the present time this gives 0 now and 20000 after 20 s,
            // like a clock started at this moment.
            return double(m_viewer.time.now().count()) + m_viewer.clockError;
        }
        bool hasHappened(double) const override { return true; }
        bool hasOtherPresenter() const override
        {
            return !isPresenter() && m_viewer.room.findOnline(u"Petra Stone"_s);
        }
        QString organisationMedia() const override { return u"rtmp://127.0.0.1/cfx/st/"_s; }
        QString operatorMedia() const override { return organisationMedia(); }
        QUrl library() const override { return QUrl(u"http://127.0.0.1/content?method=mediacontent"_s); }
        void log(int code, const QStringList& fields) override
        {
            // Code and fields become one line, such as "1611 Birdsong"; say() puts its bare text
            // keys into the same list.
            m_viewer.log.append((QStringList{QString::number(code)} + fields).join(u' '));
        }
        bool isFirstFilm() override { return true; }
        void say(const QString& textKey) override { m_viewer.log.append(textKey); }

    private:
        Viewer& m_viewer;
    };

    const QString m_link, m_name;
    FakeMachine m_machine{time, room.http(), wire.connector()};
    mediaplayer::CommonEventDispatcher m_reports;
    // Refers to the two members above, which must therefore be built before it.
    const mediaplayer::DisplayComp::Uses m_uses{m_machine.platform, Texts::bundle(), m_reports};
    Lifetime m_life;

public:
    // Declared last because both are built from what stands above, and so the player is the first
    // to go, while the frame, the connection and all that Host reads are still there.
    LiteWindowBox frame{time};
    mediaplayer::MediaLayer player{frame, std::make_unique<Host>(*this)};
};
