#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>
#include <functional>

// The notice at the top of the screen while a class has lost its connections. It doesn't block the screen.
class NotificatorManager : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by the program")
    Q_PROPERTY(bool shown READ isShown NOTIFY changed)
    Q_PROPERTY(QString strMainMsg READ strMainMsg NOTIFY changed)
    Q_PROPERTY(QString strMsg READ strMsg NOTIFY changed)
    Q_PROPERTY(bool canTry READ canTry NOTIFY changed)
public:
    enum class TryButton { Show, Hide, Keep };

    // `tryReconnect` asks the connections to try again; they change the texts themselves.
    explicit NotificatorManager(std::function<void()> tryReconnect, QObject* parent = nullptr);

    void show(const QString& mainText, const QString& detail, TryButton button = TryButton::Hide);
    // Does nothing while no notice is shown.
    void updateMsg(const QString& mainText, const QString& detail, TryButton button);
    void hide();

    bool isShown() const { return m_shown; }
    const QString& strMainMsg() const { return m_mainMsg; }
    const QString& strMsg() const { return m_msg; }
    bool canTry() const { return m_canTry; }
    Q_INVOKABLE void pressTry() const;

signals:
    void changed();

private:
    std::function<void()> m_tryReconnect;
    bool m_shown = false;
    bool m_canTry = false;
    QString m_mainMsg;
    QString m_msg;
};
