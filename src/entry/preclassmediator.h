#pragma once

#include "entry/entryhost.h"
#include "shell/linktaker.h"
#include "shell/notices/msgstrip.h"

#include <span>

// What the mediators of all screens before a class share: the gate that lets a screen show messages only
// while it is on view, its message strip, the back key, and the order in which a screen is left.
class PreClassMediator : public Mediator, public LinkTaker
{
    Q_OBJECT
    Q_PROPERTY(MsgStrip* strip READ strip CONSTANT)
    Q_PROPERTY(bool takesBackKey READ takesBackKey CONSTANT)
public:
    // How a failure that the services report as English text is shown: the first row whose text it contains.
    struct FailureRow
    {
        const char* contains;
        const char* key;
        int width;
    };

    PreClassMediator(const EntryHost& host, NavigatorView& view);

    MsgStrip* strip() { return &m_strip; }
    bool takesBackKey() const { return m_host.device.GetOSType() == u"android"; }
    Q_INVOKABLE virtual void pressBackKey() = 0;
    void invokeAppHandler(const QString& text) override; // on the screen for class links

protected:
    void showFailure(const QString& text, std::span<const FailureRow> rows);
    QString wordsFor(const QString& text, std::span<const FailureRow> rows) const;
    void openGate(const QString& name) { m_host.alert.CurrView = name; }
    bool isGate(const QString& name) const { return m_host.alert.CurrView == name; }

    // Pops the screen, forgets this mediator and shows the next screen, in this order.
    void leave();
    void leaveFor(const QString& viewId, const Value& data = {});
    void leaveForClass(const Record& session);

    const EntryHost& m_host;
    const Value m_data; // what the screen before handed over

private:
    MsgStrip m_strip;
};
