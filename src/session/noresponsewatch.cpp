#include "session/noresponsewatch.h"

void NoResponseWatch::start(const QString&) {}
