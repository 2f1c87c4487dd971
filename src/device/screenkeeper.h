#pragma once

#include <QDBusConnection>
#include <QObject>

// Asks the desktop not to dim or lock the screen, by the call that video players use. The desktop forgets it
// by itself when the program ends; where none listens, the screen stays its owner's business.
class ScreenKeeper final : public QObject
{
public:
    explicit ScreenKeeper(const QDBusConnection& bus) : m_bus(bus) {}
    void keepAwake(bool on);

private:
    void inhibit();
    void release();

    QDBusConnection m_bus;
    bool m_wanted = false;
    bool m_asked = false; // an answer is on its way
    uint m_cookie = 0;    // what the desktop wants to hear when it is over
};
