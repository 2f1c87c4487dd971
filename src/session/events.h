#pragma once

#include "session/controlrecord.h"
#include "session/noresponse.h"

// What others can hear from the link to the media server. An event carries what has happened, so that a
// listener can be tried without the layer that raises it; what holds for longer stands in the layer's fields.
namespace session {

// Raised by a join and by those who come and go.
struct LayoutStartLoading // the class may be built up; the participant list is still empty
{
    static constexpr auto name = "layoutStartLoading";
};
struct GetUpdatedUserID
{
    static constexpr auto name = "GetUpdatedUserID";
    int userID = 0; // the own one
};
struct AudioVideoStopped // somebody has come without running audio and video
{
    static constexpr auto name = "audioVideoStopped";
    Record user;
};
struct SetHDData // somebody on an iPhone wants to see our H.264 video
{
    static constexpr auto name = "setHDData";
};
struct RemoveOfflineUserInfo // who has left, perhaps while this user was away
{
    static constexpr auto name = "removeOfflineUserInfo";
    Record user;
};
struct OtherUserGroupChange
{
    static constexpr auto name = "otherUserGroupChange";
    Record user; // with his new group
};
struct OwnGroupChange
{
    static constexpr auto name = "ownGroupChange";
};
struct OwnUserChange // the server has changed something in this user's own record
{
    static constexpr auto name = "ownUserChange";
};

// The end of the class for this user.
struct SessionEndedFMS // signed in elsewhere: leave at once
{
    static constexpr auto name = "sessionEndedFMS";
};
struct ClassOvered
{
    static constexpr auto name = "classOvered";
};

// Rights and streams.
struct BlockedByPresenter
{
    static constexpr auto name = "blockedByPresenter";
};
struct UnBlockedByPresenter
{
    static constexpr auto name = "unBlockedByPresenter";
};
struct BlockedByPresenterForLiveVideo
{
    static constexpr auto name = "blockedByPresenterForLiveVideo";
    ControlRecord control; // the own one, as it was before
};
struct SomeClientBlockedByPresenter
{
    static constexpr auto name = "someClientBlockedByPresenter";
    QString userID;
};
struct WritingTaken // from anybody, perhaps because he was blocked
{
    static constexpr auto name = "writingTaken";
    Value userID;
};
struct PresenterDenied
{
    static constexpr auto name = "presenterDenied";
    Record user; // the presenter who may not use his devices
};
struct ControlGiven // to this user, before anything of it is done
{
    static constexpr auto name = "controlGiven";
};
struct ControlTakeBack
{
    static constexpr auto name = "controlTakeBackEvent";
    ControlRecord control; // the own one
};
struct AvSync // the own control record changed: publish what it says
{
    static constexpr auto name = "avSyncEvent";
    ControlRecord control;
};
struct UpdateIconsOfControlBar
{
    static constexpr auto name = "updateIconsOfControlBar";
    ControlRecord control; // the own one
    QString controlType;   // "audio", "video" or "writing": what was given or taken
};
struct VideoControlTransfer
{
    static constexpr auto name = "videoControlTransfer";
};
struct VideoReceive
{
    static constexpr auto name = "videoReceiveEvent";
    Record stream; // whose it is, its name and how it stands
};
struct AudioReceive
{
    static constexpr auto name = "audioReceiveEvent";
    Record stream;
};
struct PageAwaited // on a slow line: pictures of cameras can wait
{
    static constexpr auto name = "pageAwaited";
    bool isAwaited = false;
};
struct AllStreamsListed // those that ran when this user asked for them have all been told
{
    static constexpr auto name = "allStreamsListed";
};
struct RemoveUserVideo
{
    static constexpr auto name = "removeUserVideo";
    int userID = 0;
};
struct ListUpdateControlAudioVideo
{
    static constexpr auto name = "listUpdateControlAudioVideo";
    int userID = 0;
    QString status; // "videoStopped", "audioMuted" …
};
struct RecordingStatusChange
{
    static constexpr auto name = "recordingStatusEvent";
};
struct P2pUserDisconnect // the peer's group audio stopped
{
    static constexpr auto name = "p2pUserDisconnect";
    QString streamName;
    int userID = 0;
};

// Raised on VCstatus, for presenters.
struct NoRespTen // for ten seconds
{
    static constexpr auto name = "noRespTen";
    NoResponse told;
};
struct NoRespSixty // for a minute
{
    static constexpr auto name = "noRespSixty";
    NoResponse told;
};

// Polls.
struct OpenPoll
{
    static constexpr auto name = "openPoll";
    Record poll; // p_pollID, p_publisherID, p_accNum, p_userCode
};
struct PollResult
{
    static constexpr auto name = "pollResultEvt";
};
struct PollResultSharedWithAtt
{
    static constexpr auto name = "pollResultSharedWithAtt";
    bool isNew = false; // they were not shared before
};
struct RemovePollViewer
{
    static constexpr auto name = "removePollViewer";
};
struct EnablePollBtn
{
    static constexpr auto name = "enablePollBtnEvt";
};

// Time. The clock raises the first two on the control layer.
struct EachSecond
{
    static constexpr auto name = "eachSecondVCTimeEvt";
};
struct EachMinute
{
    static constexpr auto name = "eachMinuteVCTimeEvt";
};
struct SessionTimeUpdate
{
    static constexpr auto name = "sessionTimeUpdate";
    int seconds = 0; // longer
};
struct PeriodicTimerSync
{
    static constexpr auto name = "periodicTimerSync";
    double sinceStart = 0; // ms, negative before it
    int duration = 0;      // seconds; 0: as before
    double permanent = 0;  // ms, the server's own count; 0: it doesn't say
};
struct OpenExtendPopUp // raised on the clock itself: the class ends soon, offer more time
{
    static constexpr auto name = "OpenExtendPopUp";
};

// Bandwidth, latency and bit rate.
struct SetUpBwValue // on both layers
{
    static constexpr auto name = "setUpBwValue";
};
struct FillSelfUserDetails // on the streaming layer, after each latency report
{
    static constexpr auto name = "fillSelfUserDetails";
};
struct AudioQualUpdate
{
    static constexpr auto name = "audioQualUpdate";
    int quality = 0;
};
struct DegradeVid
{
    static constexpr auto name = "degradeVidEvt";
    double kbps = 0;
};
struct UpgradeVid
{
    static constexpr auto name = "upgradeVidEvt";
    double kbps = 0;
};
struct UpdateBwInd // nobody listens yet
{
    static constexpr auto name = "updateBwIndEvt";
};
struct LowBandwidthAlert
{
    static constexpr auto name = "msgHandler";
};

// On the layer of the connection, which may be dead without a word. Its loss ends the silence.
struct ServerSilence
{
    static constexpr auto name = "serverSilence";
    bool isSilent = true;
};

// Raised on the streaming layer.
struct StreamingConcSuccess // the streaming server has confirmed itself
{
    static constexpr auto name = "streamingConcSuccessEvent";
};
struct NewSSConc // go to the streaming server that SFMSIP names
{
    static constexpr auto name = "newSSConcEvent";
};
struct StreamControlInfoFromFMS
{
    static constexpr auto name = "StreamControlInfoFromFMS";
    Record info; // of one publisher: what he sends at which rate
};

} // namespace session
