#pragma once

#include "session/layercontext.h"

// Carries the time of the class between the clock and the server.
class ClockRelay
{
public:
    explicit ClockRelay(const LayerContext& context);

    void LoginIntoSession();
    void SendTimerUpdate(const QString& seconds);
    void syncAllTimers();

private:
    bool mayExtend(const Value& userId) const;
    void RecieveTimerUpdate(const Value& userId, int seconds);
    void UpdateAllTimers(double periodicTime, double classSeconds, double permanentTime);
    void reportExtension(int seconds);
    void joined();

    const LayerContext& m_context;
    double m_classSeconds = 0; // as the server has told
    int m_onItsWay = 0;        // seconds by which this user has made the class longer
    Lifetime m_life;
};
