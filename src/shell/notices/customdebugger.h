#pragma once

#include "shell/debugpanel.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>

// A hidden panel of diagnostic lines that the parts of a class write while it runs. It has no effect on the
// class.
class CustomDebugger : public QObject, public DebugPanel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by the program")
    Q_PROPERTY(bool shown READ isShown NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(QString p2pText READ p2pText NOTIFY changed)
public:
    using QObject::QObject;

    void setText(const QString& text, bool append = true) override;
    void setP2PText(const QString& text) override;
    Q_INVOKABLE void clearDebuggerText() override { setText({}, false); }
    bool isShown() const override { return m_shown; }
    Q_INVOKABLE void setShown(bool shown) override;

    const QString& text() const { return m_text; }
    const QString& p2pText() const { return m_p2pText; }

signals:
    void changed();

private:
    bool m_shown = false;
    QString m_text;
    QString m_p2pText;
};
