#include "session/bitratecontrol.h"

bool BitRateControl::isUserVideoPublisher() const { return false; }
bool BitRateControl::isUserAudioPublisher() const { return false; }
bool BitRateControl::isOneOnOneSession() const { return true; }
bool BitRateControl::publishAsLowAsPossible() const { return false; }
double BitRateControl::getMaxStreamBwLimit() const { return 130; }
BwDistribution BitRateControl::getBwDistribution(double, bool, bool, bool) const { return {}; }
void BitRateControl::startUpgradeMode() {}
void BitRateControl::cancelDelays() {}
