/*
 * Stores an offer and its open state, then emits changed() last, so that QML bindings read
 * finished values.
 */
#include "shell/appupdate.h"

void AppUpdate::offer(const QString& current, const QString& offered, bool mandatory)
{
    m_current = current;
    m_offered = offered;
    m_mandatory = mandatory;
    m_open = true;
    emit changed();
}

void AppUpdate::close()
{
    m_open = false;
    emit changed();
}

void AppUpdate::cancel()
{
    if (!m_mandatory)
        close();
}
