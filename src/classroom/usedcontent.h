#pragma once

#include "content/library/rhslist.h"
#include "rtmp/sharedobject.h"

#include <QSet>

namespace rtmp {
class Connection;
}

// What has been shown in this class. Every presenter's client writes down what he adds, so that none of them
// adds a file twice by mistake.
class UsedContent
{
public:
    void open(rtmp::Connection* connection); // again after each reconnection
    void close() { m_shared.reset(); }

    bool contains(const ContentInfo& file) const { return m_names.contains(nameOf(file.fileSource)); }
    void add(const ContentInfo& file, const QDateTime& now);

private:
    static QString nameOf(const QString& path) { return path.section(u'/', -1); }
    void hear(const rtmp::Sync& sync);

    std::unique_ptr<rtmp::SharedObject> m_shared;
    QSet<QString> m_names;
};
