#include "media/filmfile.h"

#include <QDir>
#include <QStorageInfo>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace media {

namespace {

constexpr qint64 leftForOthers = 100 << 20; // of the disk: whoever fills it harms every program
constexpr qint64 betweenLooks = 8 << 20;

} // namespace

// Without a name the file can't stay behind, whatever becomes of the program.
FilmFile::FilmFile(const QString& folder)
    : LoadedFilm(std::make_shared<QTemporaryFile>(QDir(folder).filePath(u"film-XXXXXX"_s)))
{
    if (QDir().mkpath(folder) && m_file->open())
        m_file->setAutoRemove(!QFile::remove(m_file->fileName()));
}

bool FilmFile::hasRoom()
{
    if (m_size < m_lookAgain)
        return true;
    m_lookAgain = m_size + betweenLooks;
    return QStorageInfo(QFileInfo(m_file->fileName()).path()).bytesAvailable() > leftForOthers;
}

bool FilmFile::add(const QByteArray& part)
{
    if (!m_file->isOpen() || !hasRoom())
        return false;
    for (qsizetype done = 0; done < part.size();) {
        const auto written =
            ::pwrite(m_file->handle(), part.data() + done, size_t(part.size() - done), m_size);
        if (written <= 0)
            return false;
        done += written;
        m_size += written;
    }
    return true;
}

qint64 LoadedFilm::read(qint64 at, char* out, qint64 size) const
{
    const qint64 wanted = std::min(size, m_size - at);
    return wanted > 0 && at >= 0 ? std::max<qint64>(::pread(m_file->handle(), out, size_t(wanted), at), 0)
                                 : 0;
}

QByteArray LoadedFilm::read(qint64 at, qint64 size) const
{
    if (at < 0 || size <= 0 || size > m_size - at)
        return {};
    QByteArray bytes(size, Qt::Uninitialized);
    return read(at, bytes.data(), size) == size ? bytes : QByteArray();
}

} // namespace media
