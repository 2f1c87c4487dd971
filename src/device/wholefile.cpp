/*
 * Writes through QSaveFile, whose temporary file replaces the old one only in commit(), so a
 * failure before that leaves the old content.
 */
#include "device/wholefile.h"

#include <QSaveFile>

bool writeWhole(const QString& path, const QByteArray& bytes, QFileDevice::Permissions permissions)
{
    QSaveFile file(path);
    bool isWritten = file.open(QIODevice::WriteOnly);
    if (isWritten && permissions)
        file.setPermissions(permissions);
    // commit() says yes even if the last bytes found no room.
    isWritten = isWritten && file.write(bytes) == bytes.size() && file.flush();
    // Fetched before cancelWriting(), so that the log names what made the writing fail.
    const QString reason = file.errorString();
    if (!isWritten)
        file.cancelWriting();
    if (isWritten && file.commit())
        return true;
    qWarning("cannot write %s: %s", qPrintable(path), qPrintable(isWritten ? file.errorString() : reason));
    return false;
}
