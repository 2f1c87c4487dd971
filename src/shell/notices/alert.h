#pragma once

#include "base/events.h"
#include "base/scheduler.h"

#include <QSizeF>
#include <QtQml/qqmlregistration.h>

// The answers of an alert, raised on the application-wide dispatcher. "No" raises nothing.
struct ExitSessionAnswer
{
    static constexpr auto name = "vcExitSession";
};
struct EndSessionAnswer
{
    static constexpr auto name = "vcEndSession";
};
struct SignOutAnswer
{
    static constexpr auto name = "SessionListView_btnSignOut";
};
struct ExitRecordingAnswer
{
    static constexpr auto name = "vcExitRecording";
};
struct DeleteWhiteboardAnswer
{
    static constexpr auto name = "deleteWhiteBoardDecision";
};
struct AddToSessionAnswer
{
    static constexpr auto name = "addToSession";
};
struct AutomaticSignOutAnswer // nobody listens yet
{
    static constexpr auto name = "automaticSignOut";
};

// What the alert asks of the class session, which comes and goes while the alert stays.
class AlertSession
{
public:
    virtual ~AlertSession() = default;
    virtual bool isKnown() const = 0; // there is a session descriptor
    virtual bool canEnd() const = 0;  // it is on, and its server would hear of it
    virtual void setIsAlertOpen(bool open) = 0;
    virtual void writeLogs(const QString& line, bool important) = 0;
};

// The one modal alert of the program: a message and one or two buttons over everything else.
//
// `parent_name` says what is asked, and so the buttons and the event that the first one raises: null for a
// plain notice, "SessionEnd", "vcEndSession", "vcExitSession", "SessionListView_btnSignOut",
// "vcExitRecording", "deleteWhiteBoardDecision", "addToSession" or "automaticSignOut". It goes with the call
// of `show`, so that nobody else's alert can take it. Code that opens its alert only a moment later sets the
// field before, as a claim: while it holds "SessionEnd", plain notices are dropped, because one of them in
// its place would leave the user in a dead class.
class IpadAlert : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by the program")
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(QString secondMessage READ secondMessage NOTIFY changed)
    Q_PROPERTY(QString firstLabel READ firstLabel NOTIFY changed)
    Q_PROPERTY(QString secondLabel READ secondLabel NOTIFY changed)
    Q_PROPERTY(bool secondEnabled READ secondEnabled NOTIFY changed)
    Q_PROPERTY(bool closesOutside READ closesOutside NOTIFY changed)
public:
    using TextOf = std::function<QString(const QString& key)>;
    static constexpr auto sessionEndDelay = 3s;

    IpadAlert(Scheduler& scheduler, const EventTarget& dispatcher, AlertSession& session, TextOf textOf,
              QObject* parent = nullptr);

    // A question goes with whoever asks it.
    void show(const QString& message, const QString& secondMessage = {}, const QString& parentName = {},
              const QObject* asker = nullptr);
    void removeComp();                // closes without an answer
    void update() { emit changed(); } // the class can be ended now, or no longer

    QString parent_name; // of the alert that is open or claimed
    QString CurrView;    // the screen on view before a class: "lv", "cl", "sl", "fp", "av", "rv" or empty
    bool isExitBttnClicked = false; // the next answer belongs to the exit button and goes to the usage log

    bool isOpen() const { return m_open; }
    const QString& message() const { return m_message; }
    const QString& secondMessage() const { return m_secondMessage; }
    const QString& firstLabel() const { return m_firstLabel; }
    const QString& secondLabel() const { return m_secondLabel; } // empty when there is one button
    bool secondEnabled() const;
    bool closesOutside() const; // a press beside the box closes it

    Q_INVOKABLE void pressFirst();
    Q_INVOKABLE void pressSecond();
    Q_INVOKABLE void pressOutside();
    // How much room the message gets once it has been laid out.
    Q_INVOKABLE QSizeF boxSize(double labelWidth, double labelHeight) const;

signals:
    void changed();

private:
    void logAnswer(int code, const QString& label);

    Scheduler& m_scheduler;
    const EventTarget& m_dispatcher;
    AlertSession& m_session;
    TextOf m_textOf;
    bool m_open = false;
    QMetaObject::Connection m_askerGone;
    QString m_message;
    QString m_secondMessage;
    QString m_firstLabel;
    QString m_secondLabel;
    Timer m_continue;
};
