#pragma once

#include "base/schedulerworker.h"
#include "display/painting.h"
#include "recording/board/recordedboard.h"
#include "tests/support/fakeplatform.h"

// The board of a recording with one tab, and the part of a player that hands it what happens.
struct PastBoard
{
    explicit PastBoard(const QByteArray& tab, const QByteArray& session = "et=\"100000\"")
        : PastBoard(*XmlNode::read("<s " + session + ">" + tab + "</s>", XmlNode::Kept))
    {}
    explicit PastBoard(const XmlNode& root) : playback{host.platform, worker, gate}
    {
        playback.session = recording::Session::read(root);
        playback.configuration.jpgPictures = QStringLiteral("https://pictures/jpg/");
        playback.configuration.pngPictures = QStringLiteral("https://pictures/png/");
        open();
    }

    void open()
    {
        if (!board)
            board = std::make_unique<recording::RecordedBoard>(playback);
        board->open(tab());
        next = 0;
    }
    void openAnew() // with other settings
    {
        board.reset();
        open();
    }
    void goTo(int milliseconds) // playing and jumping forwards
    {
        now = milliseconds;
        const recording::Time moment(now);
        for (; next < tab().records.size() && tab().records[next].time() <= moment; ++next)
            board->apply(tab().records[next]);
        board->show(moment);
    }
    void goBackTo(int milliseconds)
    {
        open();
        goTo(milliseconds);
    }

    const recording::Tab& tab() const { return playback.session.tabs.front(); }
    display::NodePtr canvas() const { return board->canvas().root; }
    // Of what lies on the board: its ground is below, and the pointers are above.
    display::NodePtr shape(const QString& name) const { return canvas()->child(name); }
    QStringList shapes() const
    {
        QStringList names;
        for (const display::NodePtr& shape : canvas()->children())
            names.append(shape->name());
        return names.mid(1, names.size() - 2);
    }

    FakePlatform host;
    TurnWorker worker{host.time};
    recording::ReadinessGate gate;
    recording::Playback playback;
    std::unique_ptr<recording::RecordedBoard> board;
    int now = 0;
    size_t next = 0;
};
