#include "whiteboard/window/tabviews.h"

#include "base/delimited.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Of a record, as the server writes it; the first is empty.
enum Field { UserId = 1, Tab = 3, Kind, Across, Down, Action, Page, Rotation, Zoom };

// The server keeps a rotation apart from the rest of a view.
TabView turned(TabView view, int rotation)
{
    view.rotation = rotation;
    return view;
}

// Pages stand upright or lie on a side. Beyond what a hand can turn there would be no room to turn them on.
int wholeQuarters(int degrees)
{
    constexpr int most = 1'000'000'000;
    return int(std::lround((std::abs(double(degrees)) > most ? degrees % 360 : degrees) / 90.0)) * 90;
}

// Numbers come back as the server writes them.
bool isSamePlace(const TabView& a, const TabView& b)
{
    const auto near = [](double one, double other) { return std::abs(one - other) < 1e-6; };
    return a.page == b.page && near(a.zoom, b.zoom) && near(a.across, b.across) && near(a.down, b.down);
}

} // namespace

std::optional<TabViews::Record> TabViews::readRecord(const QString& text)
{
    const delimited::Fields fields(text);
    const auto part = [&](Field field) {
        const double value = fields.number(field);
        return std::isfinite(value) ? std::clamp(value, 0.0, 1.0) : 0;
    };
    if (fields.text(Kind) != "scrl"_L1 || fields.integer(Tab, -1) < 0)
        return {};
    const double zoom = fields.number(Zoom, 1);
    return Record{.userId = fields.text(UserId),
                  .tab = fields.integer(Tab),
                  .view = {.across = part(Across),
                           .down = part(Down),
                           .zoom = zoom > 0 ? std::clamp(zoom, 0.1, 10.0) : 1,
                           .page = std::max(0, fields.integer(Page)),
                           .rotation = wholeQuarters(fields.integer(Rotation))},
                  .isRotation = fields.text(Action) == "rt"_L1};
}

void TabViews::join()
{
    if (!m_host.isConnected() || (m_joined && m_joined->isKnown))
        return;
    if (!m_joined)
        m_joined.emplace();
    m_joined->shared = m_host.sharedObject(u"tabScroll_Fso"_s);
    m_joined->shared->onSync = [this](const rtmp::Sync& sync) { hear(sync); };
}

void TabViews::hear(const rtmp::Sync& sync)
{
    std::vector<Record> records;
    for (const auto& change : sync.changes) {
        if (auto record = readRecord(m_joined->shared->value(change.slot).toText()))
            records.push_back(std::move(*record));
    }
    if (!m_joined->isKnown) {
        hearFirst(records);
        return;
    }
    for (const Record& record : records) {
        if (m_joined) // who is told may leave
            hearLater(record);
    }
}

// Of several rotations of a tab the largest counts: that is how often somebody has turned it.
void TabViews::hearFirst(const std::vector<Record>& records)
{
    QHash<int, TabView>& told = m_joined->told;
    QHash<int, int> rotations;
    told.clear();
    for (const Record& record : records) {
        if (record.isRotation)
            rotations[record.tab] =
                std::max(record.view.rotation, rotations.value(record.tab, record.view.rotation));
        else
            told[record.tab] = record.view;
    }
    for (const auto& [tab, view] : told.asKeyValueRange())
        view.rotation = 0;
    for (const auto& [tab, rotation] : rotations.asKeyValueRange())
        told[tab].rotation = rotation;
    m_joined->isKnown = true;
    onFirstWord();
}

void TabViews::hearLater(const Record& record)
{
    TabView& told = m_joined->told[record.tab];
    const TabView view =
        record.isRotation ? turned(told, record.view.rotation) : turned(record.view, told.rotation);
    const bool isNews = record.isRotation ? view.rotation != told.rotation : !isSamePlace(view, told);
    if (record.userId == m_host.userId()) {
        // It shows already, unless somebody else's came in between, which was the earlier one for the server.
        const TabView sent = m_joined->sent.value(record.tab);
        const bool isLatest = record.isRotation ? view.rotation == sent.rotation : isSamePlace(view, sent);
        if (!isNews || !isLatest)
            return;
    }
    told = view;
    const bool isOverruled = m_joined->waiting && m_joined->waiting->first == record.tab;
    if (record.isRotation)
        onChange(record.tab, Change::Turned);
    else if (!isOverruled)
        onChange(record.tab, isNews ? Change::Moved : Change::Repeated);
}

void TabViews::propose(int tab, const TabView& view, const QString& type)
{
    if (!m_joined)
        return;
    if (m_joined->waiting && m_joined->waiting->first != tab)
        sendWaiting();
    m_joined->waiting.reset(); // all of it is in this view
    const TabView before = std::exchange(m_joined->told[tab], view);
    m_joined->sent[tab] = view;
    const bool isTurned = view.rotation != before.rotation;
    if (!isTurned || !isSamePlace(view, before)) // a touch that moved nothing is told, too
        send(tab, view, u"s"_s, type, view.zoom == before.zoom ? 0 : view.rotation);
    if (isTurned)
        send(tab, view, u"rt"_s, type, view.rotation);
}

void TabViews::proposeSoon(int tab, const TabView& view)
{
    if (!m_joined)
        return;
    if (m_joined->waiting && m_joined->waiting->first != tab)
        sendWaiting();
    m_joined->waiting = {tab, view};
    m_joined->send = m_scheduler.after(1s, [this] { sendWaiting(); });
}

void TabViews::sendWaiting()
{
    m_joined->send.cancel();
    if (const auto waiting = std::exchange(m_joined->waiting, std::nullopt)) {
        const auto& [tab, view] = *waiting;
        propose(tab, turned(view, m_joined->told.value(tab).rotation), u"z"_s);
    }
}

void TabViews::withdraw()
{
    if (!m_joined)
        return;
    if (const auto waiting = std::exchange(m_joined->waiting, std::nullopt))
        onChange(waiting->first, Change::Moved);
}

void TabViews::send(int tab, const TabView& view, const QString& action, const QString& type, int rotation)
{
    m_host.call(u"TabCreation.vantel7_0.ScrollTabContent"_s,
                {delimited::frame({m_host.userId(), u"content_"_s + QString::number(tab)}), tab, u"scrl"_s,
                 view.across, view.down, action, view.page, rotation, view.zoom, type});
}

std::optional<TabView> TabViews::of(int tab) const
{
    if (!m_joined || !m_joined->isKnown)
        return {};
    const TabView told = m_joined->told.value(tab);
    const auto& waiting = m_joined->waiting;
    return waiting && waiting->first == tab ? turned(waiting->second, told.rotation) : told;
}
