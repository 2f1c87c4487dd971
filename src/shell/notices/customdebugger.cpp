/*
 * Keeps two diagnostic texts, one that grows and one that is replaced whole.
 */
#include "shell/notices/customdebugger.h"

void CustomDebugger::setText(const QString& text, bool append)
{
    // Appending to an empty text leaves a line break in front.
    m_text = append ? m_text + u'\n' + text : text;
    emit changed();
}

void CustomDebugger::setP2PText(const QString& text)
{
    m_p2pText = text;
    emit changed();
}

void CustomDebugger::setShown(bool shown)
{
    m_shown = shown;
    emit changed();
}
