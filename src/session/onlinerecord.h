#pragma once

#include "session/layercontext.h"

// Writes into the shared object "logInfo" with what each client came to the class. Others add their own
// records.
class OnlineRecord
{
public:
    explicit OnlineRecord(const LayerContext& context) : m_context(context) {}

    // Some time after the join, when the connection has settled. `opened` runs when the object is open.
    void start(const Record& ownUser, const Record& addresses, std::function<void()> opened);
    rtmp::SharedObject* object() const { return m_object.get(); }

private:
    void write(const Record& ownUser, const Record& addresses);
    QString compose(const Record& ownUser, const Record& addresses) const;

    const LayerContext& m_context;
    std::unique_ptr<rtmp::SharedObject> m_object;
    Timer m_step;
};
