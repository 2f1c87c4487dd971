#include "session/controltransfer.h"

void ControlTransfer::TransferUserControlUFS(const Record&, const QString&, const QString&, const QString&) {}
void ControlTransfer::SuccessfullyPublishStream(const Record&) {}
void ControlTransfer::UnpublishSuccessful(const Record&) {}
