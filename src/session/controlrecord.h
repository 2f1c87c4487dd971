#pragma once

#include "base/value.h"

#include <optional>
#include <span>

// What one can send in a class. Something new, such as a second camera, needs a name here and its words in
// controlrecord.cpp: whatever is given, taken or told of all of them then goes for it, too.
enum class Medium { Voice, Picture, Writing };

// Who may send what in a class, and what he sends. It travels whenever that changes, and the server hands it
// on as it is, so that fields which this client doesn't know stay in it. Each copy is a record of its own.
class ControlRecord
{
public:
    enum State { Never, On, Off }; // of a microphone or a camera; Never: since he was given it
    struct Devices
    {
        int camera = -1, microphone = -1; // among those of the machine; -1: none
        QString cameraName, microphoneName;
    };

    ControlRecord() = default;
    ControlRecord(const Record& told) : m_fields(told.copy()) {}
    ControlRecord(const ControlRecord& other) : m_fields(other.m_fields.copy()) {}
    ControlRecord& operator=(const ControlRecord& other);
    // The list of the class describes everybody by a record with other names for the same.
    static ControlRecord ofUser(const Record& user);
    static ControlRecord atJoin(const Record& ownUser, const Devices& devices);
    Record toRecord() const { return m_fields.copy(); }
    bool isEmpty() const { return m_fields.isEmpty(); }

    static std::span<const Medium> media();
    static std::span<const Medium> with(Medium medium); // itself, and what comes and goes with it
    static std::optional<Medium> mediumOf(const QString& type);
    static State stateOf(Medium medium, const QString& told);

    bool may(Medium medium) const; // the server lets him
    State state(Medium medium) const;
    bool sends(Medium medium) const { return state(medium) == On; }
    QString stateText(Medium medium) const; // for logs
    bool tellsState(Medium medium) const;

    QString type() const; // what the last change was about
    std::optional<Medium> about() const { return mediumOf(type()); }
    bool isAbout(Medium medium) const { return about() == medium; }
    bool isGift() const;                    // or it takes something back
    std::optional<Medium> switched() const; // by the user himself, with his own switch
    Value user() const { return m_fields.value(u"clientID"); }
    QString streamName() const { return m_fields.text(u"streamName"); }
    bool goesToPeers() const;
    std::optional<bool> hasPadViewers() const;

    void give(Medium medium) { setMay(medium, true); }
    void take(Medium medium) { setMay(medium, false); }
    void turn(Medium medium, State state);
    void setAbout(Medium medium);
    void ask(); // the server for what it is about, also for something that he holds already
    void ask(Medium medium);
    void setSwitched(std::optional<Medium> medium);
    void setUser(int id) { m_fields.set(u"clientID", id); }
    void setOwnWish() { m_fields.set(u"presenterID", "-1"); } // nobody has given it
    void setStreamName(const QString& name) { m_fields.set(u"streamName", name); }
    void setGoesToPeers(bool on);
    void setPadViewers(bool exist);
    void setWritingGiven() { m_fields.set(u"writingCtr", true); }
    void setGroupOf(const Record& user);
    void setDevices(const Devices& devices);
    void takeStatus(const ControlRecord& own); // what he may send, sends, and has changed last

    // In a user's record on the list.
    enum Right { NotHeld, Held, Changing }; // he was asked, or his stream is still to come
    static Right rightOf(const Record& user, Medium medium);
    static void noteRight(Record user, Medium medium, Right right);
    void noteRights(Record user) const;
    void noteState(Record user, Medium medium) const;
    static QStringList userFields(); // that this class reads there
    // Makes it the request of a presenter to give somebody something, or to take it back.
    struct Handover
    {
        Medium medium;
        bool gives = false;
        Value presenter;
        bool hasMicrophone = true;
    };
    static void request(Record user, const Handover& handover);

private:
    void setMay(Medium medium, bool may);

    Record m_fields;
};
