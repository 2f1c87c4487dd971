#pragma once

#include <QTemporaryFile>

namespace media {

// What has come of a film. It lies on the disk, since an hour of it would fill a tablet's memory, and is gone
// with its owner.
class FilmFile
{
public:
    explicit FilmFile(const QString& folder);

    bool add(const QByteArray& part); // false: there is no room for it
    void expect(qint64 total) { m_total = total; }
    void finish() { m_isComplete = true; } // nothing more comes

    qint64 size() const { return m_size; }
    qint64 total() const
    {
        return m_isComplete ? m_size : std::max(m_total, m_size);
    } // as far as it is known
    bool isComplete() const { return m_isComplete; }
    qint64 read(qint64 at, char* out, qint64 size) const; // how many bytes; fewer at the end
    QByteArray read(qint64 at, qint64 size) const;        // all of them, or nothing

private:
    bool hasRoom();

    QTemporaryFile m_file;
    qint64 m_size = 0;
    qint64 m_total = 0;
    qint64 m_lookAgain = 0; // for room, at this size
    bool m_isComplete = false;
};

} // namespace media
