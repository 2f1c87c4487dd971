#include "session/userexpdata.h"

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
