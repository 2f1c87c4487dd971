#pragma once

#include "session/layercontext.h"

class VCstatus;

// Tells the presenter through "vcStatus" when this user doesn't answer an offer, or his stream doesn't come
// up.
class NoResponseWatch
{
public:
    NoResponseWatch(const LayerContext& context, VCstatus& status) : m_context(context), m_status(status) {}

    void startNoResponseTimer(const QString& controlType); // only for what an attendee still lacks
    void stop() { m_tick.cancel(); }
    // Ends the watch, unless an offer still waits for an answer: then the change was about another one.
    void controlChanged();

    std::function<bool()> isAsking; // whether the offer still waits for an answer
    std::function<void()> refuse;   // it has waited too long

private:
    bool isDue(const QString& controlType) const;
    void tick(const QString& controlType);
    QStringList report(const QString& slot, const QString& controlType) const;

    const LayerContext& m_context;
    VCstatus& m_status;
    int m_seconds = 0;
    Timer m_tick;
};
