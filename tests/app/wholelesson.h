#pragma once

#include "base/delimited.h"
#include "mediaplayer/window/mediaentry.h"
#include "practice/classmate/pen.h"
#include "tests/app/tablet.h"

// A class on the tablet of its presenter or of a pupil, with one of everything that people share in it.
// Mallory is in it too, and knows what was said.
class WholeLesson
{
protected:
    struct Entry
    {
        QString object, slot;
        Value value;
    };
    using ServerCall = std::pair<QString, ValueList>;

    WholeLesson()
    {
        using namespace Qt::StringLiterals;
        mallory.onCall = [this](const QString& method, const ValueList& arguments) {
            // Who somebody is, and when the class ends, is the server's own word.
            static const QStringList own{u"LoadClientInfoFromServer"_s, u"OnlineMessage"_s,
                                         u"UpdateAllTimers"_s, u"SessionEnd"_s};
            if (!own.contains(method))
                calls.emplace_back(method, arguments);
        };
        line.onAccept = [this](auto transport) { room.accept(std::move(transport)); };
        tablet.platform.connections = [this] { return rtmp::makeConnection(tablet.time, line.connector()); };
        tablet.tap(Tablet::text("DVEnterClsLnk"));
        tablet.wait(600ms);
    }
    void enter(bool asPresenter)
    {
        using namespace Qt::StringLiterals;
        if (asPresenter) {
            tablet.enterClass();
        } else {
            petra.join(room.presenterLink(), {});
            tablet.type(room.attendeeLink());
            tablet.press(Qt::Key_Return);
            tablet.wait(3s);
            tablet.type("Ann");
            tablet.press(Qt::Key_Return);
            tablet.wait(6s);
        }
        ASSERT_TRUE(tablet.program.liveClass());
        own = QString::number(GlobalInfo::getInstance().UserID);
        mallory.join(room.attendeeLink(), u"Mallory"_s);
        tablet.wait(1s);
        for (const auto& control : {u"video"_s, u"writing"_s}) {
            room.grant(u"Mallory"_s, control);
            tablet.wait(1s);
        }
    }
    // As it should be.
    void holdLesson()
    {
        using namespace Qt::StringLiterals;
        const auto objects = writeDown();
        const QString id = QString::number(mallory.id());
        room.layOutSamples();
        mallory.say(u"Hello :)"_s);
        for (const auto& action : {u"max"_s, u"click"_s, u"upd"_s, u"ver"_s, u"res"_s}) {
            mallory.arrangeVideos(action, action == "click"_L1 ? own : id);
            tablet.wait(300ms);
        }
        mallory.shareScreen();
        tablet.wait(1s);
        mallory.closeScreen();
        tablet.wait(300ms);
        mallory.shareScreen();
        room.publishPoll(u"Mallory"_s, {.id = 2});
        room.shareResults(true);
        showFilms();
        practice::Pen pen(mallory);
        pen.tab = 1;
        pen.begin(u"freehand"_s, {100, 100});
        pen.extend({200, 200});
        pen.pointTo({300, 300});
        for (const auto& presence : {u"on"_s, u"off"_s, u"on"_s})
            change(u"raiseHand_fso"_s, u"rh_"_s + id, u'²' + id + u"²Mallory²1²"_s + presence + u'²');
        change(
            u"tab_2"_s, u"s_slideChange"_s,
            u"²102²content_2²1²slideChange²slideChange²0:0²0:0²1:0:0:0:0:²0²1²0²0²noGroup²Empty²false²add²51²"_s);
        change(
            u"tab_2"_s, u"s_102_7_0"_s,
            u"²102²content_2²1²ellipse²102_7_0²60:60²170:150²0.1~&~0.1~&~0.5~&~0.4²0²2²0²0²noGroup²Empty²false²add²52²"_s);
        change(u"tabScroll_Fso"_s, u"scrl3"_s, u"²102²content_3²²3²scrl²0.5²0.5²1²"_s);
        tablet.wait(3s);
        stream = mallory.streaming().stream();
        for (const auto& [method, arguments] : calls) {
            if (method == "TransferUserControlUFS"_L1 && arguments.at(1).toText() == "video"_L1)
                stream->publish(arguments.at(3).toText() + "_S1"_L1);
        }
    }
    void change(const QString& object, const QString& slot, const Value& value)
    {
        room.classroom().objects().change(object, {{slot, value}});
    }

    Tablet tablet;
    practice::PracticeRoom& room = tablet.room;
    rtmp::MemoryWire line{tablet.time, 20ms}; // of the tablet
    practice::Classmate petra{tablet.time, {room.http(), room.connector()}};
    practice::Classmate mallory{tablet.time, {room.http(), room.connector()}};
    std::unique_ptr<rtmp::Stream> stream;
    QString own; // the id of the tablet's user
    std::vector<Entry> entries;
    std::vector<ServerCall> calls;

private:
    std::vector<std::unique_ptr<rtmp::SharedObject>> writeDown()
    {
        std::vector<std::unique_ptr<rtmp::SharedObject>> objects;
        for (const char* name : {"tabCreation_Fso", "tab_0", "tab_1", "tab_2", "tab_3", "tabScroll_Fso",
                                 "raiseHand_fso", "rec_chatall", "rec_poll", "rec_receivingFSO",
                                 "videoSizeFSO", "rec_AdobeSS", "rec_MediaList", "vcStatus", "fsoUpBwInfo"}) {
            const auto& object = objects.emplace_back(mallory.main().sharedObject(QString::fromLatin1(name)));
            object->onSync = [this, &all = *object](const rtmp::Sync& sync) {
                for (const auto& change : sync.changes)
                    entries.push_back({all.name(), change.slot, all.value(change.slot)});
            };
        }
        tablet.wait(200ms);
        return objects;
    }
    void showFilms()
    {
        using namespace Qt::StringLiterals;
        int count = 0;
        const auto enter = [&](const QString& what, mediaplayer::MediaInfo film) {
            const auto time = double(tablet.time.now().count());
            change(u"rec_MediaList"_s, u"ml_%1_%2"_s.arg(time).arg(++count),
                   mediaplayer::MediaEntry{mallory.id(), std::move(film), what, time}.text());
            tablet.wait(200ms);
        };
        for (const auto& title : {u"Tides"_s, u"Volcanoes"_s}) {
            mediaplayer::MediaInfo film{.url = u"rtmp://127.0.0.1/cfx/st/flv:"_s + title,
                                        .type = u"wp"_s,
                                        .action = u"add"_s,
                                        .medAct = u"play"_s,
                                        .label = title,
                                        .subType = u"flv"_s};
            enter(u"action"_s, film);
            film.action = u"launch"_s;
            enter(u"action"_s, film);
            film.medAct = u"pause"_s;
            film.seek = film.progress = 20;
            for (const auto& what : {u"seek"_s, u"medAct"_s, u"vol"_s, u"progress"_s})
                enter(what, film);
            film.state = u"max~none"_s;
            enter(u"state"_s, film);
            film.state = u"none~max"_s;
            film.pos = u"0.3~0.1"_s;
            for (const auto& what : {u"state"_s, u"pos"_s})
                enter(what, film);
        }
    }
};
