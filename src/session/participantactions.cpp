#include "session/participantactions.h"

void ParticipantActions::updateParticipantControls(const Value&, const QString&, const QString&,
                                                   const QString&, const Value&)
{}
