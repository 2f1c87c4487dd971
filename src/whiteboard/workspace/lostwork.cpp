#include "whiteboard/workspace/lostwork.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isUnfinished(const Unconfirmed::Change& change)
{
    return isStroke(change.record.type) && (change.action == "draw"_L1 || change.action == "move"_L1);
}

qsizetype pointCount(const ShapeRecord& stroke)
{
    return isStroke(stroke.type) ? ratios::field(stroke.shapeRatios, 4).count(u';') : 0;
}

bool isThere(const ShapeRecord& own, const StoredRecord& stored)
{
    return contentOf(stored) == contentOf(own) && !isGrowing(stored) && pointCount(stored) >= pointCount(own);
}

// Nobody changes a shape's kind, or how many points it has. Names are easily guessed.
bool isAnother(const ShapeRecord& own, const StoredRecord& stored)
{
    return stored.type != own.type || pointCount(stored) != pointCount(own);
}

// `stored` is what the server has of the shape.
bool stillMakesSense(const Unconfirmed::Change& change, const StoredRecord* stored)
{
    const ShapeRecord& own = change.record;
    if (!stored)
        return !change.before && own.deleted == "false"_L1; // a shape that has gone was deleted by somebody
    if (isThere(own, *stored))
        return false;
    return stored->userId == own.userId ||
           (change.before ? change.before == contentOf(*stored) : isAnother(own, *stored));
}

} // namespace

void LostWork::tabWasRead(const rtmp::SharedObject& tab)
{
    for (const auto& [record, action, before] : missing(tab, m_canvas.view().name))
        m_uses.records.publish(record, action);
    readOtherTabs();
}

std::vector<Unconfirmed::Change> LostWork::missing(const rtmp::SharedObject& tab, const QString& parentId)
{
    std::vector<Unconfirmed::Change> lost = m_uses.sender.unconfirmed.takeLost(parentId);
    if (lost.empty() || !m_canvas.host().HasWrittingControl())
        return {};
    QHash<QString, StoredRecord> stored;
    for (const QString& slot : tab.slotNames()) {
        if (const auto record = readStoredRecord(tab.value(slot).toText()))
            stored.insert(record->uniqueName, *record);
    }
    QSet<QString> groups; // a group's record builds it empty, and all its members must follow
    std::erase_if(lost, [&](Unconfirmed::Change& change) {
        ShapeRecord& record = change.record;
        const auto known = stored.constFind(record.uniqueName);
        if (isUnfinished(change) || (!groups.contains(record.groupName) &&
                                     !stillMakesSense(change, known == stored.cend() ? nullptr : &*known)))
            return true;
        if (record.type == "group"_L1)
            groups.insert(record.uniqueName);
        record.userId = m_canvas.host().userId(); // the server may have given him another one
        return false;
    });
    return lost;
}

void LostWork::readOtherTabs()
{
    const QStringList parents = m_uses.sender.unconfirmed.lostOn();
    if (parents.isEmpty())
        return;
    const QString& parentId = parents.front();
    m_otherTab = m_canvas.host().sharedObject(u"tab_"_s + parentId.section(u'_', 1));
    m_otherTab->onSync = [this, parentId](const rtmp::Sync&) {
        const auto tab = std::move(m_otherTab);
        for (const auto& [record, action, before] : missing(*tab, parentId))
            m_uses.sender.createShapeFso(action, record);
        readOtherTabs();
    };
}
