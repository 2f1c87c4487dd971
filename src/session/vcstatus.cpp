#include "session/vcstatus.h"

#include "base/delimited.h"
#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void VCstatus::connectToFso()
{
    auto* connection = m_context.main();
    if (!connection)
        return;
    m_object = connection->sharedObject(u"vcStatus"_s);
    m_object->onSync = [this](const rtmp::Sync& sync) { synced(sync); };
}

void VCstatus::updateVCstatus(const QString& slot, const QString& value)
{
    if (!m_object)
        return;
    m_object->set(slot, nullptr); // the same value again would be no change for the others
    m_object->set(slot, value);
}

void VCstatus::synced(const rtmp::Sync& sync)
{
    // What stands there when the class is entered is no news, except for a screen that is still shared.
    if (sync.first) {
        takeSharing(m_object->value(u"ssbtnclicked"_s).toText());
        return;
    }
    for (const auto& change : sync.changes) {
        if (!m_object) // let go by a listener
            return;
        const Value value = m_object->value(change.slot);
        if (change.kind != rtmp::SlotChange::Refused && !value.isNothing())
            changed(change.slot, value.toText());
    }
}

void VCstatus::changed(const QString& slot, const QString& value)
{
    if (slot == "ssbtnclicked"_L1)
        takeSharing(value);
    else if (slot == "noRespTen"_L1 && m_context.info.isPresenter())
        raise(session::NoRespTen{NoResponse::read(value)});
    else if (slot == "noRespSixty"_L1 && m_context.info.isPresenter())
        raise(session::NoRespSixty{NoResponse::read(value)});
}

void VCstatus::takeSharing(const QString& value)
{
    const QString state = delimited::Fields(value).text(0);
    if (state == "2"_L1)
        isSharingOn = u"on"_s;
    else if (state == "1"_L1)
        isSharingOn = u"launch"_s;
    else if (state == "0"_L1)
        isSharingOn = u"off"_s;
}
