#include "classroom/usedcontent.h"

#include "base/delimited.h"
#include "rtmp/connection.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

enum Field { IsUsed = 8, Path = 11, FieldCount = 16 }; // of a record, with the empty ones at its ends

} // namespace

void UsedContent::open(rtmp::Connection* connection)
{
    if (m_shared || !connection || !connection->isConnected())
        return;
    m_shared = connection->sharedObject(u"contentUsed_fso"_s);
    m_shared->onSync = [this](const rtmp::Sync& sync) { hear(sync); };
}

void UsedContent::hear(const rtmp::Sync& sync)
{
    for (const auto& change : sync.changes) {
        const delimited::Fields fields(m_shared->value(change.slot).toText());
        // Older clients let the mark into the file's label, which pushes the rest along.
        const qsizetype surplus = std::max<qsizetype>(0, fields.count() - FieldCount);
        if (fields.flag(IsUsed + surplus))
            m_names.insert(nameOf(fields.text(Path + surplus)));
    }
}

// Only the two fields above are ever read; the others are what peers write.
void UsedContent::add(const ContentInfo& file, const QDateTime& now)
{
    if (!m_shared)
        return;
    const QString record = delimited::frame({u"d"_s,
                                             u"myUserId7"_s,
                                             {},
                                             delimited::plain(file.fileName),
                                             file.fileType,
                                             u"0"_s,
                                             {},
                                             u"true"_s,
                                             {},
                                             u"false"_s,
                                             file.fileSource,
                                             {}});
    m_shared->set(file.fileSource, record + delimited::frame({QString::number(now.toMSecsSinceEpoch())}));
}
