#pragma once

#include "base/scheduler.h"
#include "session/attendeecontrolacceptor.h"
#include "shell/notices/alert.h"
#include "shell/notices/customdebugger.h"
#include "shell/notices/msgstrip.h"
#include "shell/notices/notificatormanager.h"

// Real components that a sample can make in QML, in a class that never was. Import Classroom.Samples.

inline ManualScheduler stoppedTime;

class SampleAlert : public IpadAlert, private AlertSession
{
    Q_OBJECT
    Q_PROPERTY(bool classIsOn MEMBER m_on)
public:
    SampleAlert();
    Q_INVOKABLE void ask(const QString& message, const QString& parentName = {}, const QString& second = {})
    {
        show(message, second, parentName);
    }

private:
    bool isKnown() const override { return true; }
    bool canEnd() const override { return m_on; }
    void setIsAlertOpen(bool) override {}
    void writeLogs(const QString&, bool) override {}
    EventTarget m_dispatcher;
    bool m_on = true;
};

class SampleStrip : public MsgStrip
{
    Q_OBJECT
public:
    SampleStrip();
    Q_INVOKABLE void top(const QString& text, bool error, double width, const QString& icon = {})
    {
        showTopAlignMsg(text, error, width, icon);
    }
    Q_INVOKABLE void timed(const QString& text, bool central) { showTextualMsg(text, central, 3s); }
    Q_INVOKABLE void heading(const QString& text, double y, double width)
    {
        showMsgWithHeading(text, y, width, QStringLiteral("btnAlertIcon"));
    }
    Q_INVOKABLE void information(const QString& text, const QString& description)
    {
        showInfoMsgWithHeading(text, description, QStringLiteral("blueInfoIcon"));
    }
};

class SampleNotificator : public NotificatorManager
{
    Q_OBJECT
public:
    SampleNotificator() : NotificatorManager([] {}) {}
    Q_INVOKABLE void tell(const QString& main, const QString& detail, bool canTry)
    {
        show(main, detail);
        updateMsg(main, detail, canTry ? TryButton::Show : TryButton::Hide);
    }
};

class SampleDebugger : public CustomDebugger
{
    Q_OBJECT
public:
    Q_INVOKABLE void write(const QString& line)
    {
        setText(line);
        setShown(true);
    }
    Q_INVOKABLE void peers(const QString& line) { setP2PText(line); }
};

class SampleAcceptor : public AttendeeControlAcceptor
{
    Q_OBJECT
public:
    Q_INVOKABLE void ask(int question) { open(State(question), {}); }
};

void registerSampleLogic();
