#pragma once

#include "session/layercontext.h"

class ConsentRequest;
class NoResponseWatch;
class ParticipantActions;
class VideoCount;

// Controls that the server gives to a user or takes from him, and what every client shows of it.
class ControlTransfer
{
public:
    struct Uses
    {
        ParticipantActions& actions;
        VideoCount& videos;
        ConsentRequest& consent;
        NoResponseWatch& watch;
    };
    ControlTransfer(const LayerContext& context, const Uses& uses) : m_context(context), m_uses(uses) {}

    void TransferUserControlUFS(const Record& record, const QString& controlType, const QString& p2pStatus,
                                const QString& streamBase);
    void SuccessfullyPublishStream(const Record& record);
    void UnpublishSuccessful(const Record& record);

private:
    [[maybe_unused]] const LayerContext& m_context;
    [[maybe_unused]] Uses m_uses;
};
