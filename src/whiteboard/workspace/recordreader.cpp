#include "whiteboard/workspace/recordreader.h"

#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isRecord(const QString& slot) { return slot != "shapesCount"_L1 && !slot.startsWith(u'm'); }
bool isStrokePoints(const QString& slot) { return slot.startsWith(u'm'); }

} // namespace

void RecordReader::open(quint32 tabId)
{
    close();
    m_tab = m_canvas.host().sharedObject(u"tab_"_s + QString::number(tabId));
    m_canvas.isLoading = true;
    m_tab->onSync = [this](const rtmp::Sync& sync) { syncWorkSpaceHandler(sync); };
    // An answer that got lost would leave the tab loading for the rest of the class.
    m_askAgain = m_canvas.scheduler().after(15s, [this, tabId] { open(tabId); });
}

void RecordReader::close()
{
    m_askAgain.cancel();
    m_tab.reset();
}

void RecordReader::syncWorkSpaceHandler(const rtmp::Sync& sync)
{
    m_askAgain.cancel();
    ShapeContext& context = m_canvas.shapeContext();
    context.addingFromFso = true;
    if (m_canvas.isLoading) {
        firstLoad(sync);
        m_canvas.isLoading = false;
    } else {
        for (const auto& change : sync.changes) {
            if (isRecord(change.slot))
                laterChange(m_tab->value(change.slot).toText());
        }
    }
    context.addingFromFso = false;
    m_canvas.raise<ShapeSynced>();
}

// In the order in which the shapes were drawn, but members after all groups, so that each finds its own.
void RecordReader::firstLoad(const rtmp::Sync& sync)
{
    std::vector<StoredRecord> records;
    QHash<QString, QString> strokePoints;
    for (const auto& change : sync.changes) {
        const QString text = m_tab->value(change.slot).toText();
        if (isStrokePoints(change.slot))
            strokePoints.insert(change.slot.mid(1), text);
        else if (const auto record = isRecord(change.slot) ? readStoredRecord(text) : std::nullopt)
            records.push_back(*record);
    }
    raiseNameCounter(records);
    std::stable_sort(records.begin(), records.end(), [](const StoredRecord& a, const StoredRecord& b) {
        const bool isMember = isInGroup(a.groupName), isOtherMember = isInGroup(b.groupName);
        return isMember != isOtherMember ? isOtherMember : a.timeStamp < b.timeStamp;
    });
    for (const StoredRecord& record : records) {
        if (isGrowing(record)) {
            if (const QString points = strokePoints.take(record.uniqueName); !points.isEmpty())
                m_uses.remoteStrokes.drawStored(record, points);
        } else {
            m_uses.records.RecognizeShape(record, record.timeStamp);
        }
    }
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

void RecordReader::laterChange(const QString& text)
{
    auto record = readStoredRecord(text);
    if (!record)
        return;
    // Moving a shape leaves it where it lies among the others, whatever stamp the server gives the record.
    if (record->action == "update"_L1)
        record->timeStamp = m_uses.shapes.timeStampOf(record->uniqueName).value_or(record->timeStamp);
    if (record->userId == m_canvas.host().userId()) {
        ownRecord(*record);
    } else {
        othersRecord(*record);
        m_canvas.host().recordReceived(text.size());
    }
}

// It is on the board already, unless somebody else changed the same shape just before and his record came
// first here, but was the earlier one for the server.
void RecordReader::ownRecord(const StoredRecord& record)
{
    if (record.type == "pointer"_L1 || isGrowing(record) || !m_uses.sender.isLatest(record))
        return;
    if (m_uses.shapes.shows(record))
        m_uses.shapes.confirm(record.uniqueName, record.timeStamp);
    else
        m_uses.records.RecognizeShape(record, record.timeStamp);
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
        m_uses.records.RecognizeShape(record, record.timeStamp);
    }
    m_uses.selection.forget(record.uniqueName, record.deleted == "true"_L1);
}
