#include "session/userexpdata.h"

#include <cmath>

void UserExpData::Queue::add(double reported)
{
    ++(reported <= value ? downCount : upCount);
    value = std::isnan(reported) ? 0 : reported;
    min = std::min(min, value);
    max = std::max(max, value);
}

void UserExpData::clearData()
{
    UserExpData next;
    next.isReady = isReady;
    next.userServerId = userServerId;
    next.currentServerTime = currentServerTime;
    next.currentVCMinutes = currentVCMinutes;
    next.dataQueue.value = dataQueue.value;
    next.audioQueue.value = audioQueue.value;
    next.videoQueue.value = videoQueue.value;
    *this = next;
}
