#pragma once

#include "session/bitratecontrol.h"
#include "session/controlsfields.h"

class AttendeeControlAcceptor;
class ReceiverLatencyInfo;

// What the class knows and does over the main connection. The server calls it by name (serverCalls), the
// components of the classroom call the operations below, read its fields and hear its events
// (session/events.h). Each duty has a class of its own in this folder; this one gives them one face.
class ControlsLayer : public EventTarget, public ControlsFields
{
public:
    static ControlsLayer& getInstance();
    static void destroyInstance();

    explicit ControlsLayer(const SessionServices& services);
    ~ControlsLayer() override;

    const ServerCalls& serverCalls() const;
    void connectionLost();           // lets go of what belonged to it
    void removeCLEventListenersSO(); // lets go of all that belongs to the class, before destroyInstance()

    // A usage log line, made with usageLine(). Lines that are not important are dropped.
    void writeLogs(const QString& line, bool important = false, bool trace = false,
                   bool debuggerTrace = false);
    void log(int code, const QStringList& fields = {}); // an important one with the tag "udd"
    void openLog(); // as soon as the user has what he waits for; until then it keeps his lines

    // Control transfer. A control record says who (clientID), what (controlType) and whether it is given or
    // taken back (isTransferControl). False: nothing was sent, and no answer will come.
    bool requestVideoControlAccessFromAttendee(const ControlRecord& record);
    bool UserControlUFC(const ControlRecord& record);
    void UserAudioVideoStatus(const ControlRecord& record);
    void SuccessfullyPublishStream(const ControlRecord& record);
    void UnpublishSuccessful(const ControlRecord& record);
    void ReceiveStreams(int userId, bool p2p);
    void leavePeers(); // all streams take the way over the servers
    void TransferUserControlUFS(const Record& record, const QString& controlType, const QString& p2pStatus,
                                const QString& streamBase);
    void updateParticipantControls(const Value& userId, const QString& action,
                                   const QString& controlType = {}, const QString& userSettings = {},
                                   const Value& data = {});
    AttendeeControlAcceptor& acceptor(); // asks the user whether he takes what is offered

    std::optional<Record>
    participant(const Value& userId) const; // as the server describes him, while he is here

    // The class and its time.
    void SessionEndUFC(); // ends it for everybody
    void SessionEnd();    // ends it here
    void LoginIntoSession();
    void SendTimerUpdate(const QString& seconds);
    void syncAllTimers(bool skip = false);
    void BroadCastOnlineMessage(const QString& userId);

    // Polls.
    void createPollSharedObject();
    void nullifyPollSharedObject();
    bool sendPollAnswerToPresenter(int userId, const QString& publisherId, int option, int pollId);
    void fillPollArray(const QString& answererId, int ownId, const QString& option, const QString& userName);

    // Bandwidth in kbit/s, and the bit rate that the class allows the own stream.
    double getUpBandwidth() const;
    void setUpBandwidth(double kbps);
    double getDownBandwidth() const;
    void setDownBandwidth(double kbps);
    static constexpr bool getIsBwCode() { return true; }
    ReceiverLatencyInfo* rcvrLatInfo() const; // none until shortly after a join
    bool isUserVideoPublisher() const;
    bool isUserAudioPublisher() const;
    bool isOneOnOneSession() const;
    bool publishAsLowAsPossible() const;
    double getMaxStreamBwLimit() const;
    BwDistribution getBwDistribution(double kbps, bool video, bool audio, bool lowering) const;
    void startUpgradeMode();
    void ownLineCarries(double kbps); // it drops pictures: send less
    // Nobody asks for these yet.
    static constexpr int getLowestBwForAudio() { return 20; }
    static constexpr int getMidBwForAudio() { return 80; }

private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};
