#include "whiteboard/workspace/recordsender.h"

#include "whiteboard/workspace/boardshapes.h"

using namespace Qt::StringLiterals;

namespace {

// The rest is about this moment.
bool isWork(const QString& type)
{
    return type != "pointer"_L1 && type != "slideChange"_L1 && type != "grid"_L1;
}

} // namespace

ShapeRecord RecordSender::createShapeFso(const QString& action, const ShapeRecord& record,
                                         const QString& point)
{
    const QString text = writeRecord(record);
    const ShapeRecord written = asWritten(record);
    m_sent.insert(record.uniqueName, contentHash(written));
    if (m_host.isConnected() && isWork(record.type))
        unconfirmed.sent({written, action, m_shapes.contentOf(record.uniqueName)});
    if (action == "move"_L1)
        updateAction = u""_s;
    ValueList arguments = {text,          record.uniqueName, action,      record.type, point,
                           record.userId, record.parentId,   updateValue, updateAction};
    if (action == "move"_L1) { // one for each point: as short as can be
        arguments[2] = u"m"_s;
        arguments[3] = record.type.left(1);
        arguments[6] = u""_s;
    }
    if (isStroke(record.type)) {
        arguments.push_back(action == "move"_L1 ? record.shapeRatios : u""_s);
        m_host.call(u"TabCreation.vantel7_0.PlotFreehandFso"_s, arguments);
    } else {
        m_host.call(u"TabCreation.vantel7_0.PlotShapesFso"_s, arguments);
    }
    const bool tellsRatios = !isStroke(record.type) || action == "move"_L1;
    m_host.recordSent(text.size() + (tellsRatios ? record.shapeRatios.size() : 0));
    return written;
}

bool RecordSender::isLatest(const ShapeRecord& echo) const
{
    const auto sent = m_sent.constFind(echo.uniqueName);
    return sent == m_sent.cend() || *sent == contentHash(echo);
}
