#pragma once

#include <QTemporaryFile>
#include <memory>

namespace media {

// What has come of a film until some moment. A copy can be read beside the event loop while more comes.
class LoadedFilm
{
public:
    qint64 size() const { return m_size; }
    qint64 total() const
    {
        return m_isComplete ? m_size : std::max(m_total, m_size);
    } // as far as it is known
    bool isComplete() const { return m_isComplete; }
    qint64 read(qint64 at, char* out, qint64 size) const; // how many bytes; fewer at the end
    QByteArray read(qint64 at, qint64 size) const;        // all of them, or nothing

protected:
    explicit LoadedFilm(std::shared_ptr<QTemporaryFile> file) : m_file(std::move(file)) {}

    std::shared_ptr<QTemporaryFile> m_file;
    qint64 m_size = 0;
    qint64 m_total = 0;
    bool m_isComplete = false;
};

// Takes in what comes. It lies on the disk, since an hour of film would fill a tablet's memory, and is gone
// with the last who looks at it.
class FilmFile final : public LoadedFilm
{
public:
    explicit FilmFile(const QString& folder);

    bool add(const QByteArray& part); // false: there is no room for it
    void expect(qint64 total) { m_total = total; }
    void finish() { m_isComplete = true; } // nothing more comes

private:
    bool hasRoom();

    qint64 m_lookAgain = 0; // for room, at this size
};

} // namespace media
