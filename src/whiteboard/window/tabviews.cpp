#include "whiteboard/window/tabviews.h"

#include "base/delimited.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr auto betweenWords = 5s; // that somebody writes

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
        return std::isfinite(value) ? std::max(value, 0.0) : 0; // pages that were turned can reach beyond 1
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
    m_joined->waiting.reset(); // he didn't know yet where the class is
    m_isOverruled = m_isOverruled || m_touched;
    whenFree([this] { onFirstWord(); });
}

void TabViews::hearLater(const Record& record)
{
    const int tab = record.tab;
    const TabView before = m_joined->told.value(tab);
    const TabView view =
        record.isRotation ? turned(before, record.view.rotation) : turned(record.view, before.rotation);
    const bool isNews = record.isRotation ? view.rotation != before.rotation : !isSamePlace(view, before);
    const bool isOwn = record.userId == m_host.userId();
    if (isOwn) {
        // The own view shows already, unless somebody else's came in between, which was the earlier one for
        // the server.
        const auto [sent, isMereTouch] = m_joined->sent.value(tab);
        const bool isLatest = record.isRotation ? view.rotation == sent.rotation : isSamePlace(view, sent);
        if (!isNews || !isLatest)
            return;
        if (isMereTouch && !record.isRotation) { // it met that word on its way, and has taken the others back
            propose(tab, before, u"z"_s);
            m_joined->sent[tab].isMereTouch = false;
            return;
        }
    }
    m_joined->told[tab] = view;
    if (record.isRotation) {
        whenFree([this, tab] { onChange(tab, Change::Turned); });
    } else if (!isNews) {
        if (mayBeLed() && !isWaiting(tab))
            onChange(tab, Change::Repeated);
    } else if (!isOwn || !isWaiting(tab)) {
        if (isWaiting(tab))
            m_joined->waiting.reset();
        m_isOverruled = m_isOverruled || m_touched == tab;
        stay(2s); // strokes that end now were begun on the page before
        whenFree([this, tab] { onChange(tab, Change::Moved); });
    }
}

void TabViews::propose(int tab, const TabView& view, const QString& type)
{
    if (!m_joined)
        return;
    if (m_joined->waiting && !isWaiting(tab))
        sendWaiting();
    m_joined->waiting.reset(); // all of it is in this view
    stay(betweenWords);
    const TabView before = std::exchange(m_joined->told[tab], view);
    const bool isTurned = view.rotation != before.rotation;
    const bool isMoved = !isSamePlace(view, before);
    m_joined->sent[tab] = {view, !isTurned && !isMoved};
    if (!isTurned || isMoved) // a touch that moved nothing is told, too
        send(tab, view, u"s"_s, type, view.zoom == before.zoom ? 0 : view.rotation);
    if (isTurned)
        send(tab, view, u"rt"_s, type, view.rotation);
}

void TabViews::touchBegan(int tab)
{
    m_touched = tab;
    m_isOverruled = false;
}

void TabViews::touchEnded(int tab, const std::optional<TabView>& view)
{
    m_touched.reset();
    stay(betweenWords);
    if (!std::exchange(m_isOverruled, false) && view)
        proposeSoon(tab, *view);
    for (const auto& moveView : std::exchange(m_heldBack, {}))
        moveView();
}

void TabViews::touchIsLost()
{
    m_isOverruled = m_isOverruled || m_touched;
    m_touched.reset();
    m_heldBack.clear();
}

bool TabViews::mayBeLed() const { return !m_touched && m_scheduler.now() >= m_stays; }

void TabViews::whenFree(std::function<void()> moveView)
{
    if (m_touched)
        m_heldBack.push_back(std::move(moveView));
    else
        moveView();
}

// People scroll in several goes.
void TabViews::proposeSoon(int tab, const TabView& view)
{
    if (!m_joined)
        return;
    if (m_joined->waiting && !isWaiting(tab))
        sendWaiting();
    m_joined->waiting = {tab, view};
    sendSoon();
}

void TabViews::sendSoon()
{
    m_joined->send = m_scheduler.after(1s, [this] { sendWaiting(); });
}

// What waits is where he comes from.
void TabViews::viewMoves()
{
    if (m_joined && m_joined->waiting)
        sendSoon();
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
        whenFree([this, tab = waiting->first] { onChange(tab, Change::Moved); });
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
    return isWaiting(tab) ? turned(m_joined->waiting->second, told.rotation) : told;
}
