#pragma once

#include "rtmp/stream.h"

#include <QStringList>

// A stream that a test plays by hand: it sees what is asked of the server, and answers.
class HandStream final : public rtmp::Stream
{
public:
    explicit HandStream(HandStream*& self) { self = this; }

    QStringList asked; // "play class 0", "seek 3000" …
    std::function<void(const rtmp::MediaMessage&)> onSent;
    quint64 waitingBytes = 0;

    void answer(const char* code) { onStatus(Record{{QStringLiteral("code"), code}}); }

    void publish(const QString& name, Publish) override { ask("publish", name); }
    void send(const rtmp::MediaMessage& message) override
    {
        if (onSent)
            onSent(message);
    }
    void sendData(const QString& handler, const ValueList&) override { ask("sendData", handler); }
    void play(const QString& name, double start) override
    {
        ask("play", name + ' ' + QString::number(start));
    }
    void pause(bool paused) override { ask("pause", QString::number(paused)); }
    void seek(quint32 place) override { ask("seek", QString::number(place)); }
    void setBufferLength(quint32 time) override { ask("buffer", QString::number(time)); }
    void receiveAudio(bool on) override { ask("audio", QString::number(on)); }
    void receiveVideo(bool on) override { ask("video", QString::number(on)); }
    void close() override { ask("close", {}); }
    Statistics statistics() const override { return {.waitingBytes = waitingBytes}; }

private:
    void ask(const char* what, const QString& argument) { asked.append(what + (' ' + argument)); }
};
