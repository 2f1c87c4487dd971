#include "whiteboard/workspace/recordreader.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/lostwork.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/slidechanges.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isRecord(const QString& slot) { return slot != "shapesCount"_L1 && !slot.startsWith(u'm'); }

size_t cornersOf(const ShapeRecord& record) { return qHash(record.shapeRatios.section(ratios::mark, 0, 3)); }

bool isSame(const RecordReader::Slots& one, const RecordReader::Slots& other)
{
    return one.size() == other.size() && std::ranges::all_of(one.keys(), [&](const QString& slot) {
               const auto found = other.constFind(slot);
               return found != other.cend() && found->text == one[slot].text;
           });
}

// In the order in which they were stored, but members after all groups, so that each finds its own, and by
// their ranks: each comes on top of those before it.
void sortToBuild(std::vector<StoredRecord>& records)
{
    const auto order = [](const StoredRecord& record) {
        const bool isMember = isInGroup(record.groupName);
        return std::tuple(isMember, isMember ? record.index : 0, record.timeStamp);
    };
    std::ranges::stable_sort(records, {}, order);
}

} // namespace

RecordReader::RecordReader(Canvas& canvas, const Uses& uses)
    : m_canvas(canvas), m_uses(uses), m_fill(canvas.scheduler(), [this] { fillGroups(); })
{
    m_uses.shapes.onLetGo = [this] { goOn(); };
}

void RecordReader::open(quint32 tabId, Slots known)
{
    close();
    const bool isSameTab = std::exchange(m_openTab, tabId) == tabId;
    if (!isSameTab)
        m_uses.slides.forgetBrought();
    m_slide = 0;
    m_before = isSameTab ? std::optional(std::move(m_known)) : std::nullopt;
    m_known = std::move(known);
    m_layThere.clear();
    for (const ShapePtr& shape : m_uses.shapes.onCanvas())
        m_layThere.insert(shape->name());
    m_tab = m_canvas.host().sharedObject(u"tab_"_s + QString::number(tabId));
    m_canvas.isLoading = true;
    m_sentBefore = m_uses.sender.unconfirmed.count();
    m_tab->onSync = [this](const rtmp::Sync& sync) { syncWorkSpaceHandler(sync); };
    expectAnswer(tabId);
}

// An answer that got lost would leave the tab loading for the rest of the class. But a full board takes
// minutes on a slow line, and asked for twice it takes twice as long.
void RecordReader::expectAnswer(quint32 tabId)
{
    m_askAgain = m_canvas.scheduler().after(15s, [this, tabId] {
        if (m_canvas.host().isReceiving())
            expectAnswer(tabId);
        else if (m_canvas.host().isConnected())
            open(tabId, m_known);
    });
}

void RecordReader::close()
{
    m_askAgain.cancel();
    m_tab.reset();
    m_waiting.clear();
    m_emptied.clear();
}

void RecordReader::syncWorkSpaceHandler(const rtmp::Sync& sync)
{
    m_askAgain.cancel();
    ShapeContext& context = m_canvas.shapeContext();
    context.addingFromFso = true;
    bool isNews = true;
    if (m_canvas.isLoading) {
        firstLoad(sync);
        m_uses.sender.unconfirmed.arrived(m_sentBefore);
        m_uses.lostWork.tabWasRead(*m_tab);
        isNews = !m_before || !isSame(m_known, *m_before);
        m_canvas.isLoading = false;
    } else {
        isNews = false;
        for (const auto& change : sync.changes)
            isNews |= isRecord(change.slot) && laterChange(change.slot);
    }
    context.addingFromFso = false;
    m_canvas.raise(ShapeSynced{isNews});
}

void RecordReader::firstLoad(const rtmp::Sync& sync)
{
    const bool isReturn = !m_known.isEmpty();
    std::vector<StoredRecord> records = news(sync);
    const auto isGroup = [](const StoredRecord& record) { return record.type == "group"_L1; };
    if (isReturn && std::any_of(records.begin(), records.end(), isGroup)) {
        m_known.clear(); // a group's record builds it empty, and its members must follow
        records = news(sync);
    }
    removeWhatIsGone();
    raiseNameCounter(records);
    sortToBuild(records);
    for (const StoredRecord& record : records) {
        if (!isGrowing(record))
            m_uses.records.RecognizeShape(record);
        else if (const QString points = m_tab->value(u'm' + record.uniqueName).toText(); !points.isEmpty())
            m_uses.remoteStrokes.drawStored(record, points);
    }
}

// The records that the canvas doesn't show yet.
std::vector<StoredRecord> RecordReader::news(const rtmp::Sync& sync)
{
    std::vector<StoredRecord> records;
    const Slots known = std::exchange(m_known, {});
    m_known.reserve(qsizetype(sync.changes.size()));
    records.reserve(sync.changes.size());
    for (const auto& change : sync.changes) {
        if (!isRecord(change.slot))
            continue;
        const QString text = m_tab->value(change.slot).toText();
        const auto slot = known.constFind(change.slot);
        if (slot != known.cend() && slot->text == qHash(text) &&
            m_uses.shapes.shows(slot->uniqueName, slot->content) &&
            m_uses.shapes.isConfirmed(slot->uniqueName)) {
            m_known.insert(change.slot, *slot);
        } else if (auto record = readStoredRecord(text)) {
            note(change.slot, text, *record);
            records.push_back(std::move(*record));
        }
    }
    return records;
}

// What was drawn since the tab was opened can't be in the answer yet.
void RecordReader::removeWhatIsGone()
{
    QSet<QString> names;
    for (const Slot& slot : std::as_const(m_known))
        names.insert(slot.uniqueName);
    for (const ShapePtr& shape : m_uses.shapes.onCanvas()) {
        if (m_layThere.contains(shape->name()) && !names.contains(shape->name()))
            m_uses.shapes.remove(shape);
    }
}

// Only shapes stay on the canvas when the tab is left.
void RecordReader::note(const QString& slot, const QString& text, const StoredRecord& record)
{
    if (record.type == "slideChange"_L1) {
        m_slide = readInt(record.shapeRatios.section(u':', 0, 0));
        m_slideIsNew = m_canvas.scheduler().after(1s, [] {});
    }
    const bool stays = !isGrowing(record) && record.type != "pointer"_L1 && record.type != "grid"_L1;
    m_known.insert(slot, {stays ? qHash(text) : 0, record.type, record.uniqueName, record.groupName,
                          contentOf(record), cornersOf(record)});
}

// The counter began anew with the program. A new shape must not take the name of one that this user drew
// before.
void RecordReader::raiseNameCounter(const std::vector<StoredRecord>& records) const
{
    quint32& counter = Canvas::uniqueNameIncrementer;
    counter = std::max(counter, quint32(records.size()) + 1);
    const QString own = m_canvas.host().userId() + u'_';
    constexpr quint32 highest = 1'000'000'000; // beyond it somebody made the name up
    for (const StoredRecord& record : records) {
        const quint32 used = record.uniqueName.section(u'_', 1, 1).toUInt();
        if (record.uniqueName.startsWith(own) && used < highest)
            counter = std::max(counter, used + 1);
    }
}

// A server that was asked twice tells everything once more.
bool RecordReader::laterChange(const QString& slot)
{
    const QString text = m_tab->value(slot).toText();
    const auto known = m_known.constFind(slot);
    if (!text.isEmpty() && known != m_known.cend() && known->text == qHash(text))
        return false;
    auto record = readStoredRecord(text);
    if (!record) {
        emptied(slot);
        return true;
    }
    if (isPutHere(slot, *record))
        m_uses.slides.bring(record->uniqueName, m_slide);
    note(slot, text, *record);
    if (record->userId == m_canvas.host().userId()) {
        m_uses.sender.unconfirmed.cameBack(*record);
    } else {
        m_uses.sender.unconfirmed.othersWrote(*record);
        m_canvas.host().recordReceived(text.size());
    }
    take(*std::move(record));
    return true;
}

// An older client gives what is pasted the name that it had on the slide from which it was cut, but another
// place there. Members of a group have no slide in their names, and may be set free. Right after a slide was
// turned, somebody may have pasted on the one before.
bool RecordReader::isPutHere(const QString& slot, const StoredRecord& record) const
{
    if (!m_canvas.showsSlides() || record.userId == m_canvas.host().userId() || isInGroup(record.groupName) ||
        record.deleted == "true"_L1)
        return false;
    const auto known = m_known.constFind(slot);
    if (known == m_known.cend() || isInGroup(known->groupName))
        return record.uniqueName.count(u'_') == 1;
    return !known->content && known->corners != cornersOf(record) && !m_slideIsNew.active();
}

// Some servers keep no record of a shape that is gone. If this user has brought it back since, his own record
// is still to come.
void RecordReader::emptied(const QString& slot)
{
    const auto place = m_known.find(slot);
    if (place == m_known.end())
        return;
    place->text = 0;
    place->content.reset();
    const Slot known = *place;
    const QString& name = known.uniqueName;
    dropWaiting(name);
    if (known.type != "grid"_L1 && !m_uses.shapes.findAnywhere(name) && !m_uses.remoteStrokes.shows(name))
        return; // this user has taken it away
    StoredRecord gone;
    gone.parentId = m_canvas.view().name;
    gone.type = known.type;
    gone.uniqueName = name;
    gone.deleted = u"true"_s;
    gone.action = u"delete"_s;
    take(std::move(gone));
}

bool RecordReader::mustWait(const StoredRecord& record) const
{
    if (record.type == "slideChange"_L1)
        return m_canvas.shapeContext().iAmDoingSomething;
    const Selection& selection = m_uses.selection;
    const QString& name = record.uniqueName;
    const ShapePtr shape = m_uses.shapes.findAnywhere(name);
    if (selection.isInHand(name) || selection.isInHand(record.groupName) ||
        (shape && selection.isInHand(shape->shapeInfo->groupName)))
        return true;
    return record.deleted == "true"_L1 && shape && shape->isWritten();
}

// Each tells all of its shape, so that the newest holds.
void RecordReader::take(StoredRecord record)
{
    dropWaiting(record.uniqueName);
    if (mustWait(record)) {
        m_waiting.push_back(std::move(record));
        return;
    }
    if (record.userId == m_canvas.host().userId())
        ownRecord(record);
    else
        othersRecord(record);
}

void RecordReader::dropWaiting(const QString& uniqueName)
{
    std::erase_if(m_waiting, [&](const StoredRecord& older) { return older.uniqueName == uniqueName; });
}

void RecordReader::goOn()
{
    if (m_waiting.empty())
        return;
    ShapeContext& context = m_canvas.shapeContext();
    const bool wasAdding = std::exchange(context.addingFromFso, true);
    for (StoredRecord& record : std::exchange(m_waiting, {}))
        take(std::move(record));
    context.addingFromFso = wasAdding;
}

// What this user did is on the board already, unless somebody else changed the same shape just before and his
// record came first here, but was the earlier one for the server.
void RecordReader::ownRecord(const StoredRecord& record)
{
    if (record.type == "pointer"_L1 || isGrowing(record))
        return;
    if (m_uses.remoteStrokes.shows(record.uniqueName)) { // one that he could not finish before he came back
        m_uses.remoteStrokes.drawFreehandFromFso(record);
        return;
    }
    if (!m_uses.sender.isLatest(record))
        return;
    if (m_uses.shapes.shows(record.uniqueName, contentOf(record)))
        m_uses.shapes.confirm(record);
    else
        show(record);
}

void RecordReader::othersRecord(const StoredRecord& record)
{
    if (isStroke(record.type)) {
        if (isGrowing(record))
            m_canvas.raise<WorkspaceInUse>();
        else
            m_canvas.raise<WorkspaceNotInUse>();
        m_uses.remoteStrokes.drawFreehandFromFso(record);
    } else {
        show(record);
    }
    m_uses.selection.forget(record.uniqueName, record.deleted == "true"_L1);
}

// A group's record builds it empty. Its members may have come before it, and not all clients tell them again.
void RecordReader::show(const StoredRecord& record)
{
    m_uses.records.RecognizeShape(record);
    if (record.type != "group"_L1 || record.deleted == "true"_L1)
        return;
    m_emptied.insert(record.uniqueName);
    m_fill.ask();
}

void RecordReader::fillGroups()
{
    const QSet<QString> groups = std::exchange(m_emptied, {});
    if (groups.isEmpty())
        return;
    std::vector<StoredRecord> members;
    for (auto slot = m_known.cbegin(); slot != m_known.cend(); ++slot) {
        const bool isMissing = slot->content && groups.contains(slot->groupName) &&
                               !m_uses.shapes.shows(slot->uniqueName, slot->content);
        if (auto member = isMissing ? readStoredRecord(m_tab->value(slot.key()).toText()) : std::nullopt)
            members.push_back(std::move(*member));
    }
    sortToBuild(members);
    ShapeContext& context = m_canvas.shapeContext();
    const bool wasAdding = std::exchange(context.addingFromFso, true);
    for (const StoredRecord& member : members)
        m_uses.records.RecognizeShape(member);
    context.addingFromFso = wasAdding;
}
