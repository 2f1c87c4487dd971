#pragma once

#include <QString>
#include <array>
#include <limits>

// How the class goes for this user, gathered over a minute by several components and then written to the log.
// One for the program.
struct UserExpData
{
    static constexpr unsigned MAX_COMPONENT = 2; // the publisher and the receivers report once a minute
    static constexpr double none = std::numeric_limits<double>::infinity();

    void clearData(); // begins the next minute; keeps what is not counted

    bool isReady = false; // the first download check has ended
    unsigned componentCount = 0;
    double dataCollectDuration = 0; // counted seconds

    QString userServerId;
    QString userIp;
    QString userOs;
    double initLoadingTime = 0; // ms
    double initLoadDataSize = 0;

    double bwOutInit = 0, bwInInit = 0; // kbit/s
    unsigned numUsers = 0;
    double csBytesPerMin = 0, scBytesPerMin = 0; // client to server and back
    int avgLatencyPerMin = 0;                    // the sum, until it is written
    int maxLatencyPerMin = 0;
    QString timeOfMaxLatency;
    std::array<unsigned, 6> sumLatSlot{}; // reports up to 100, 300, 500, 700, 1000 ms and above
    QString currentServerTime;
    QString currentVCMinutes;

    // What waits at the server for this client.
    struct Queue
    {
        double value = 0;
        double min = none;
        double max = 0;
        int upCount = 0;
        int downCount = 0;
        void add(double reported);
    };
    Queue dataQueue, audioQueue, videoQueue;

    QString pubStreamInfo;
    int avgMicActPerMin = 0, avgCamActPerMin = 0;
    QString receiveStreamInfo;
    unsigned numAudioRunning = 0, numVideoRunning = 0;
    unsigned modeOfVideo = 0; // 2 while the video window is maximised
    unsigned isMPRunning = 0, isSSRunning = 0;
    double wbSentBytesPerMin = 0, wbRecBytesPerMin = 0;
    double chatSentBytesPerMin = 0;
    double memoryFree = 0, memoryUsed = 0, memoryPrivate = 0; // bytes
};
