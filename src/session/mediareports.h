#pragma once

#include "session/layercontext.h"

// What the server tells about the media of others: refused devices, a recording, and this client's latency.
class MediaReports
{
public:
    explicit MediaReports(const LayerContext& context);

private:
    void getAllowDenyErrMsg(const Value&, const Value& userId, const Value&, const Value&,
                            const QString& userType, const QString& userName, const QString& videoStatus,
                            const QString& groupId);
    void setClientInformation(const Value&, const Value&, const Value&, const Value&, const Value&,
                              double latency, const Value& userId);
    void RecordingStatus(const Record& info);

    const LayerContext& m_context;
};
