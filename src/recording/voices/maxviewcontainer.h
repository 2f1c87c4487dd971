#pragma once

#include <QStringList>

namespace recording {

// Who is large while one video fills the window, and in which order the others stand beside it.
class MaxViewContainer
{
public:
    void addVideo(const QString& name, bool big = false); // where nobody is large, the new one becomes it
    void removeVideo(const QString& name);
    void setBigVideo(const QString& name); // one of the strip
    void RemoveAllMaxVideos() { m_strip.clear(), m_big.clear(); }

    bool holds(const QString& name) const { return name == m_big || m_strip.contains(name); }
    const QString& bigVideoId() const { return m_big; } // empty when it has gone and nobody has come since
    const QStringList& strip() const { return m_strip; }

private:
    QString m_big;
    QStringList m_strip;
};

} // namespace recording
