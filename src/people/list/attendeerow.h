#pragma once

#include "base/value.h"

#include <QObject>

namespace people {

// One of the three controls of a person, as the list shows it: ControlButton.qml knows its picture by name.
struct ControlIcon
{
    Q_GADGET
    Q_PROPERTY(QString picture MEMBER picture)
    Q_PROPERTY(bool held MEMBER isHeld)
    Q_PROPERTY(bool busy MEMBER isBusy)
    Q_PROPERTY(bool enabled MEMBER takesTaps)
public:
    QString picture;
    bool isHeld = false;
    bool isBusy = false; // something was asked and not yet answered
    bool takesTaps = false;
    bool operator==(const ControlIcon&) const = default;
};

// Who looks at the list.
struct Viewer
{
    bool handsOver = false; // controls: a presenter, or who leads a group
    QString desktopApp;     // how the system of its users is called, in lower case
};

enum class Device { Tablet, DesktopApp, Browser };
Device deviceOf(const Record& user, const QString& desktopApp);

// What the list shows of a person.
struct AttendeeRow
{
    Q_GADGET
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString picture MEMBER picture)
    Q_PROPERTY(bool presenter MEMBER isPresenter)
    Q_PROPERTY(bool raisedHand MEMBER hasRaisedHand)
    Q_PROPERTY(bool selectable MEMBER isSelectable)
    Q_PROPERTY(bool selected MEMBER isSelected)
    Q_PROPERTY(people::ControlIcon video MEMBER video)
    Q_PROPERTY(people::ControlIcon audio MEMBER audio)
    Q_PROPERTY(people::ControlIcon writing MEMBER writing)
public:
    static AttendeeRow read(const Record& entry, const Viewer& viewer);
    static AttendeeRow readOwn(const Record& user, const Viewer& viewer);

    QString name, picture;
    bool isPresenter = false;
    bool hasRaisedHand = false; // and nothing that matters more
    bool isSelectable = false;  // to answer the raised hand
    bool isSelected = false;
    ControlIcon video, audio, writing;
};

bool isPresenter(const Record& user);
bool leadsGroup(const Record& user);
bool hasMicrophone(const Record& user);

} // namespace people
