#include "session/receiverlatencyinfo.h"

void ReceiverLatencyInfo::setUserUpBw(int, double, double, const QString&) {}
