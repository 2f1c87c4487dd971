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
    Q_PROPERTY(bool canPutAway READ canPutAway NOTIFY changed)
public:
    ScreenShareWindow(const WindowContext& context, media::Engine& engine);

    QUrl view() const override;
    std::optional<double> openedAt() const override;
    QUrl titleView() const override;
    QObject* object() override { return this; }
    void classBegan() override;
    void connectionLost() override;
    bool isOn() const override { return m_isOpen && !m_isAside; }
    bool isUnsupported() const override { return m_isUnsupported; }

    bool canPutAway() const;
    Q_INVOKABLE void putAway(); // for the whole class

    SSReceiver* receiver() { return &m_receiver; }
    ScreenShareFso& records() { return m_records; }

signals:
    void changed();

private:
    void recordChanged();
    bool mayBeSeen(const ScreenShareFso::Info& share) const;
    void somebodyCame();
    void begin(const ScreenShareFso::Info& share);
    void viewAgain();
    void expectPicture();
    void end();
    void stepAside(bool aside);
    void fill(); // the classroom
    void open();
    void showNotice(bool shown);
    bool isSharer(const Value& userId) const;

    SessionServices m_services;
    ControlsLayer& m_controls;
    LiteWindowBox& m_frame;
    ScreenShareFso m_records;
    SSReceiver m_receiver;
    Timer m_again;
    Timer m_stepsAside;
    bool m_isOpen = false;
    bool m_isAside = false;       // until there is a picture
    bool m_isUnsupported = false; // somebody shares, and this client can't show it
};
