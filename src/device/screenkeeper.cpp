/*
 * Keeps a wish and the desktop's cookie in step over D-Bus: keepAwake() notes the wish, and
 * inhibit() fetches a cookie without waiting and compares it with the wish once the answer is
 * there.
 */
#include "device/screenkeeper.h"

#include <QCoreApplication>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

using namespace Qt::StringLiterals;

namespace {

QDBusMessage message(const QString& method, const QVariantList& arguments)
{
    auto call =
        QDBusMessage::createMethodCall(u"org.freedesktop.ScreenSaver"_s, u"/org/freedesktop/ScreenSaver"_s,
                                       u"org.freedesktop.ScreenSaver"_s, method);
    call.setArguments(arguments);
    return call;
}

} // namespace

void ScreenKeeper::keepAwake(bool on)
{
    m_wanted = on;
    // While a call is pending the wish is only noted: a second Inhibit would bring a second cookie
    // that overwrites the first.
    if (!m_bus.isConnected() || m_asked)
        return;
    if (on && m_cookie == 0)
        inhibit();
    else if (!on && m_cookie != 0)
        release();
}

void ScreenKeeper::inhibit()
{
    m_asked = true;
    const auto call = m_bus.asyncCall(message(
        u"Inhibit"_s, {QCoreApplication::applicationName(), u"A class is watched without touching"_s}));
    auto* answer = new QDBusPendingCallWatcher(call, this);
    connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
        const QDBusPendingReply<uint> reply = *answer;
        answer->deleteLater();
        m_asked = false;
        m_cookie = reply.isError() ? 0 : reply.value();
        // keepAwake(false) came while the answer was under way and had no cookie to return.
        if (!m_wanted && m_cookie != 0)
            release();
    });
}

// Zero means that nothing is held, so the next keepAwake(true) asks anew.
void ScreenKeeper::release() { m_bus.send(message(u"UnInhibit"_s, {std::exchange(m_cookie, 0)})); }
