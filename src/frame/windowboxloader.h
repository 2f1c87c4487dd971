#pragma once

#include "base/events.h"

#include <QtQml/qqmlregistration.h>

// Stands in a window until it has its content: that it loads, how far it is, or why it can't. The windows of
// a past class open with their content, so that only the gallery shows it yet.
class WindowBoxLoader : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of its window")
    Q_PROPERTY(State state READ state NOTIFY stateChanged)
    Q_PROPERTY(int percentage READ percentage NOTIFY percentageChanged)
    Q_PROPERTY(QString loadingMessage READ loadingMessage NOTIFY textsChanged)
    Q_PROPERTY(QString failureReason READ failureReason NOTIFY textsChanged)
public:
    enum State { StaticLoader, LoadingState, FailState };
    Q_ENUM(State)
    using QObject::QObject;

    State state() const { return m_state; }
    void setStaticLoaderState() { setState(StaticLoader); }
    void setProgressLoaderState() { setState(LoadingState); }
    void setFailState() { setState(FailState); }
    int percentage() const { return m_percentage; }
    void setPercentage(double percentage); // at most 100
    const QString& loadingMessage() const { return m_loadingMessage; }
    void setLoadingMessage(const QString& text) { change(m_loadingMessage, text); }
    const QString& failureReason() const { return m_failureReason; }
    void setFailureReason(const QString& text) { change(m_failureReason, text); }

    Q_INVOKABLE void tryAgain();

signals:
    void stateChanged();
    void percentageChanged();
    void textsChanged();

private:
    void setState(State state);
    void change(QString& text, const QString& now);

    State m_state = StaticLoader;
    int m_percentage = 0;
    QString m_loadingMessage, m_failureReason;
};
