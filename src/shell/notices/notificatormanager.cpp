/*
 * Holds the text and button state of the notice and passes a press on to the callback given at
 * construction.
 */
#include "shell/notices/notificatormanager.h"

NotificatorManager::NotificatorManager(std::function<void()> tryReconnect, QObject* parent)
    : QObject(parent), m_tryReconnect(std::move(tryReconnect))
{}

void NotificatorManager::show(const QString& mainText, const QString& detail, TryButton button)
{
    // Set first, because `updateMsg` ignores calls while the notice is hidden.
    m_shown = true;
    updateMsg(mainText, detail, button);
}

void NotificatorManager::updateMsg(const QString& mainText, const QString& detail, TryButton button)
{
    if (!m_shown)
        return;
    m_mainMsg = mainText;
    m_msg = detail;
    // Keep leaves the button as the previous call set it.
    if (button != TryButton::Keep)
        m_canTry = button == TryButton::Show;
    emit changed();
}

void NotificatorManager::hide()
{
    if (!m_shown)
        return;
    m_shown = false;
    emit changed();
}

// The callback must not be empty: calling an empty std::function throws.
void NotificatorManager::pressTry() const { m_tryReconnect(); }
