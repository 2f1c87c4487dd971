#pragma once

#include "live/screenshare/ssreceiver.h"

class LiteWindowBox;

// The shared screen as the classroom has it: a small window that waits, then the screen over the whole class.
// A screen that this client can't show only gives a notice.
class ScreenShareWindow final : public QObject, public IScreenShare
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(SSReceiver* receiver READ receiver CONSTANT)
    Q_PROPERTY(bool isUnsupported READ isUnsupported NOTIFY changed)
public:
    ScreenShareWindow(const WindowContext& context, media::Engine& engine);

    QUrl view() const override;
    QObject* object() override { return this; }
    void createFso() override;
    void disconnectFso() override;
    bool isOn() const override { return m_isOpen; }
    bool isUnsupported() const override { return m_isUnsupported; }

    SSReceiver* receiver() { return &m_receiver; }
    ScreenShareFso& records() { return m_records; }

signals:
    void changed();

private:
    void recordChanged();
    void begin(const ScreenShareFso::Info& share);
    void viewAgain();
    void expectPicture();
    void end();
    void open();
    void showNotice(bool shown);
    void left(const Value& userId);

    SessionServices m_services;
    ControlsLayer& m_controls;
    LiteWindowBox& m_frame;
    ScreenShareFso m_records;
    SSReceiver m_receiver;
    Timer m_again;
    Timer m_givesUp;
    bool m_isOpen = false;
    bool m_isUnsupported = false; // somebody shares, and this client can't show it
};
