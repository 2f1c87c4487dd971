#pragma once

#include "session/layercontext.h"

// The streams of others that the server names.
class StreamList
{
public:
    explicit StreamList(const LayerContext& context);

private:
    void ListenAllStreams(const ValueList& streams, const Value&, const Value& userId);
    void ReceiveStream(const QString& name, const QString& type, const Record& stream);

    const LayerContext& m_context;
};
