#pragma once

#include "base/recordlist.h"
#include "session/connectionmonitor.h"
#include "session/controlrecord.h"

class FindingBandwidth;

// What the other windows of the class are doing, as the log tells it.
struct ClassActivity
{
    bool isMPrunning = false;   // the shared media player
    bool isSSRunning = false;   // a screen share
    bool isSSPublisher = false; // of this user
    QString ShapeToDraw;        // the whiteboard's tool
};

// What the control layer knows and its listeners read while it raises an event. Records are handles: whoever
// changes one in place changes it for all.
struct ControlsFields
{
    // The own user: which controls he holds, their status, devices and stream. Replaced as a whole when the
    // server or a control operation hands over another one; empty before the first join.
    ControlRecord audioVideoGlobalObj;
    Record clientDetails; // as the server sent them with the join; "user" is the own user record
    Record usersDetails;

    QString userServerID; // of this connection

    // Everybody else in the class. Each join makes a new list, so take it again on "layoutStartLoading"; none
    // before the first join. The rows are {userInfo, connectTime, isSelected, isNotResponding, p2pStatus}.
    std::shared_ptr<RecordList> participantColl;
    QHash<int, QString> dicIdToNames; // also of those who left

    // Live videos.
    static constexpr int numAllowedVideos = 6;
    QHash<QString, int> dicVidCount;        // by group id
    QHash<int, QString> dicVideoInProgress; // user id to group id: started and not yet counted

    // Control transfer.
    bool isRecStatusSet = false; // a recording began; the classroom clears it

    // Polls.
    QString pollPublisherID;
    bool isPollPublished = false;
    bool isPollResultPublishedToAtt = false;
    RecordList pollReceiverArray{{"attempeterID", "optionNum", "userName"}}; // the answers

    // Of the streaming connection; none before the first download check and after a lost connection.
    std::shared_ptr<ConnectionMonitor> streamingMonitor;
    // The measurement that runs; the classroom begins it when both connections are there.
    std::shared_ptr<FindingBandwidth> findingBandwidth;
    std::function<ClassActivity()> activity = [] { return ClassActivity{}; }; // the classroom says it

    // Bit rate of the own stream.
    double bwInUse = 999999; // kbit/s; the start value stands for none yet
    int audQuality = 10;
    bool isDegradeDueToRec = false; // by a receiver's connection, not by the own one
    bool isAlertGiven = false;
    int alertType = 0; // 2 after the low-bandwidth alert
    int setLowestBwForVideo = 106;

    bool setIsVCLoadComplete = false; // the classroom sets it
};
