/*
 * Declares the class that handles the transfer of controls. The server reaches its handlers by the
 * names registered in the constructor, so most of them can be private; the public ones are also
 * called through ControlsLayer. It owns none of the parts it works with, and what lasts longer
 * than a call stands in the context's fields and GlobalInfo.
 */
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
    // The parts must be built before this object and outlive it.
    struct Uses
    {
        ParticipantActions& actions;
        VideoCount& videos;
        ConsentRequest& consent;
        NoResponseWatch& watch;
    };
    ControlTransfer(const LayerContext& context, const Uses& uses);

    void TransferUserControlUFS(const Record& record, const QString& controlType, const QString& p2pStatus,
                                const QString& streamBase);
    void SuccessfullyPublishStream(const ControlRecord& record);
    void UnpublishSuccessful(const ControlRecord& record);

private:
    void TakebackUserControlUFS(const Record& told);
    void UpdatePresenterViewAfterTransferControl(const Record& record, const Value& streams);
    void UpdatePresenterViewAfterTakeback(const Record& told, const Value&, const Value& streams);
    void AttendeeDeniedVideoControlFS(const Value&, const Record& record);
    void UpdatePresenterViewAfterAudioVideoChange(const Value&, const Value& userId,
                                                  const QString& controlType, const Value&,
                                                  const QString& status, const Record& record);

    void writingGranted(ControlRecord record);
    void mediaGranted(const ControlRecord& record);
    void confirm(const ControlRecord& record, const Value& p2p) const;
    void takeMediaRights(const ControlRecord& record);
    void noteIosViewer(ControlRecord& record) const;
    // Changes what everybody reads as the own record; call it only with a record of this user.
    void becomesOwn(const ControlRecord& record) { m_context.fields.audioVideoGlobalObj = record; }

    const LayerContext& m_context;
    // A copy, but of references: it still means the same four parts.
    Uses m_uses;
};
