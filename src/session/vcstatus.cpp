#include "session/vcstatus.h"

void VCstatus::connectToFso() {}
void VCstatus::removeVCStatusSO() {}
