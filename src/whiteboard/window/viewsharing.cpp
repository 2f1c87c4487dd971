#include "whiteboard/window/viewsharing.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

QString canvasName(int tab) { return u"content_"_s + QString::number(tab); }

struct Record
{
    QString userId;
    int tab = -1;
    ViewSharing::View view;
    int rotation = 0;
    bool isRotation = false;
};

std::optional<Record> readRecord(const QString& text)
{
    const delimited::Fields fields(text);
    const auto part = [&](int field) {
        const double value = fields.number(field);
        return std::isfinite(value) ? std::clamp(value, 0.0, 1.0) : 0;
    };
    if (fields.text(4) != "scrl"_L1 || fields.integer(3, -1) < 0)
        return {};
    const double zoom = fields.number(10, 1);
    return Record{
        fields.text(1),
        fields.integer(3),
        {part(5), part(6), std::max(0, fields.integer(8)), zoom > 0 ? std::clamp(zoom, 0.1, 10.0) : 1},
        fields.integer(9),
        fields.text(7) == "rt"_L1};
}

} // namespace

void ViewSharing::createContentSyncMethod()
{
    if (!m_host.isConnected())
        return;
    m_isFirst = true;
    m_shared = m_host.sharedObject(u"tabScroll_Fso"_s);
    m_shared->onSync = [this](const rtmp::Sync& sync) { hear(sync); };
}

void ViewSharing::hear(const rtmp::Sync& sync)
{
    const bool isFirst = std::exchange(m_isFirst, false);
    for (const auto& change : sync.changes) {
        const auto record = readRecord(m_shared->value(change.slot).toText());
        // After a reconnection the own ones count too: somebody may have gone on meanwhile.
        if (!record || (!isFirst && record->userId == m_host.userId()))
            continue;
        if (record->isRotation) {
            m_rotations[record->tab] = record->rotation;
            onRotation(record->tab);
        } else {
            m_views[record->tab] = record->view;
            onView(record->tab);
        }
    }
}

void ViewSharing::shareView(int tab, const View& view, const QString& type, int rotation)
{
    m_views[tab] = view;
    send(tab, view, u"s"_s, rotation, type);
}

void ViewSharing::shareRotation(int tab, const View& view, const QString& type, int rotation)
{
    m_rotations[tab] = rotation;
    send(tab, view, u"rt"_s, rotation, type);
}

void ViewSharing::send(int tab, const View& view, const QString& action, int rotation, const QString& type)
{
    m_host.call(u"TabCreation.vantel7_0.ScrollTabContent"_s,
                {delimited::frame({m_host.userId(), canvasName(tab)}), tab, u"scrl"_s, view.across, view.down,
                 action, view.page, rotation, view.zoom, type});
}

std::optional<ViewSharing::View> ViewSharing::viewOf(int tab) const
{
    const auto found = m_views.constFind(tab);
    return found == m_views.cend() ? std::nullopt : std::optional(*found);
}
