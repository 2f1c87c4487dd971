#pragma once

#include "recording/playback/track.h"

namespace recording {

// The name of the tab on show, which people change during a class.
class TabName final : public Track
{
public:
    void open(const Tab& tab) override { m_name = tab.name; }
    void apply(const EventRecord& record) override
    {
        if (record.kind() == QLatin1String("rn"))
            m_name = record.text("l");
    }
    void show(Time) override {}
    QString describe() const override { return m_name; }

private:
    QString m_name;
};

} // namespace recording
