#pragma once

#include "base/writing.h"
#include "recording/playback/playback.h"
#include "recording/playback/track.h"

namespace recording {

// The name of the tab on show, which people change during a class.
class TabName final : public Track
{
public:
    explicit TabName(const Playback& playback) : m_playback(playback) {}

    void open(const Tab& tab) override
    {
        m_name = tab.name;
        for (const EventRecord& record : m_playback.previousContent(tab))
            apply(record);
    }
    void apply(const EventRecord& record) override
    {
        if (record.kind() == QLatin1String("rn"))
            m_name = readName(record.text("l"));
    }
    void show(Time) override {}
    QString describe() const override { return m_name; }

private:
    const Playback& m_playback;
    QString m_name;
};

} // namespace recording
