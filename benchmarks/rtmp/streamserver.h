#pragma once

#include "rtmp/chunks.h"

#include <future>
#include <thread>
#include <vector>

// A presenter in class: 15 small pictures and 50 pieces of voice, some 300 kbit.
std::vector<rtmp::Message> secondOfStream(quint32 stream);

// Serves one client the same long stream, as fast as it reads. It blocks in a thread of its own, so that only
// the client's work is counted.
class StreamServer
{
public:
    StreamServer(quint32 chunkSize, int seconds);
    ~StreamServer();

    int port() const { return m_port; }
    qsizetype mediaBytes() const { return m_mediaBytes; } // of all messages together

private:
    void serve(std::promise<int> port);

    int m_port = 0;
    quint32 m_chunkSize;
    int m_seconds;
    QByteArray m_second; // of picture and sound, as chunks
    qsizetype m_mediaBytes = 0;
    std::thread m_thread;
};
