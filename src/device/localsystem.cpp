/*
 * Keeps one instance for each store folder and turns what reaches it from outside into
 * linkReceived(). The constructor tries for the lock; handOver() then either finds that this
 * instance has it, or sends the link as one line through a local socket to the one that does. An
 * instance that stays calls listen() to take such lines. Addresses opened by the system and a
 * return from suspension come out through the same signal.
 */
#include "device/localsystem.h"

#ifdef CLASSROOM_HAS_DBUS
#include "device/screenkeeper.h"
#endif

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QDesktopServices>
#include <QDir>
#include <QFileOpenEvent>
#include <QLocalSocket>
#include <QStandardPaths>
#include <QThread>
#include <QUrl>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr int patience = 1000; // ms that another instance gets to answer
constexpr qint64 longestLink = 8192;
// With it a desktop lets a window come to the front. Qt looks for it there, too.
constexpr auto activation = "XDG_ACTIVATION_TOKEN";

// Where no other account of this machine can put a socket first: links lead into classes, and some carry a
// sign-in.
QString socketFor(const QString& storeFolder)
{
    const QString runTime = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
    // The absolute path gives each start in the same folder the same name, however the folder was
    // written. The hash keeps it short, as the path of a socket may only be about a hundred bytes
    // long.
    const QByteArray store =
        QCryptographicHash::hash(QDir(storeFolder).absolutePath().toUtf8(), QCryptographicHash::Sha1);
    return QDir(runTime.isEmpty() ? storeFolder : runTime)
        .absoluteFilePath(QStringLiteral("classroom-") + store.toHex().left(16));
}

// The kernel says who is at the other end. Both sides ask: the sender before it gives the link
// away, the listener before it reads. A failed query counts as a stranger.
bool isThisUser(const QLocalSocket& socket)
{
    const int end = int(socket.socketDescriptor());
#ifdef Q_OS_LINUX
    ucred other;
    socklen_t size = sizeof other;
    return getsockopt(end, SOL_SOCKET, SO_PEERCRED, &other, &size) == 0 && other.uid == geteuid();
#else
    uid_t user;
    gid_t group;
    return getpeereid(end, &user, &group) == 0 && user == geteuid();
#endif
}

} // namespace

LocalSystem::LocalSystem(const QString& storeFolder)
    : m_name(socketFor(storeFolder)), m_lock(QDir(storeFolder).filePath(QStringLiteral("lock")))
{
    // The lock file lies in this folder, which has to exist before tryLock().
    QDir().mkpath(storeFolder);
    m_lock.setStaleLockTime(0); // held for as long as the program runs, however long that is
    m_lock.tryLock(0);
}

LocalSystem::~LocalSystem() = default;

bool LocalSystem::handOver(const QString& link)
{
    if (m_lock.isLocked())
        return false;
    QLocalSocket socket;
    // The other one may have the lock and not listen yet. A refused connection returns at once,
    // hence the short sleep between tries.
    for (QDeadlineTimer end(patience); socket.state() != QLocalSocket::ConnectedState;) {
        if (end.hasExpired())
            return false;
        socket.connectToServer(m_name);
        if (!socket.waitForConnected(patience))
            QThread::msleep(20);
    }
    if (!isThisUser(socket))
        return false;
    // take() splits at the tab, and the newline tells the listener that the line is complete.
    socket.write(link.toUtf8() + '\t' + qgetenv(activation) + '\n');
    return socket.waitForBytesWritten(patience);
}

void LocalSystem::listen()
{
    QCoreApplication::instance()->installEventFilter(this);
    // This would take the name from a running instance, too, so handOver() has to come first.
    QLocalServer::removeServer(m_name); // left behind by an instance that crashed
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&m_server, &QLocalServer::newConnection, this, [this] {
        while (auto* socket = m_server.nextPendingConnection()) {
            // Connected before the check below, so that a socket refused there is deleted as well.
            connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
            if (!isThisUser(*socket)) {
                socket->abort();
                continue;
            }
            const auto read = [this, socket] {
                if (socket->canReadLine())
                    take(socket->readLine(longestLink));
                else if (socket->bytesAvailable() > longestLink)
                    socket->abort();
            };
            connect(socket, &QLocalSocket::readyRead, this, read);
            // The line may have come before readyRead was connected, and no further signal would
            // tell of it.
            read();
        }
    });
    m_server.listen(m_name);
}

void LocalSystem::take(const QByteArray& line)
{
    const qsizetype end = line.indexOf('\t');
    const QByteArray token = end < 0 ? QByteArray() : line.sliced(end).trimmed();
    if (!token.isEmpty())
        qputenv(activation, token);
    emit linkReceived(QString::fromUtf8(line.first(end < 0 ? line.size() : end)).trimmed());
}

bool LocalSystem::openInBrowser(const QString& address)
{
    const QUrl url(address);
    // Any other scheme returns false without the desktop being asked.
    const bool isFit = url.scheme() == u"http" || url.scheme() == u"https" || url.scheme() == u"market";
    return isFit && QDesktopServices::openUrl(url);
}

void LocalSystem::keepAwake(bool on)
{
#ifdef CLASSROOM_HAS_DBUS
    // Made at the first call and kept, so that switching off reaches the same object that switched
    // on.
    if (!m_screen)
        m_screen = std::make_shared<ScreenKeeper>(QDBusConnection::sessionBus());
    m_screen->keepAwake(on);
#else
    Q_UNUSED(on)
#endif
}

// Systems with one instance of each program hand over addresses this way. Bringing it back from the
// background counts as opening it, too.
bool LocalSystem::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::ApplicationStateChange) {
        const auto state = static_cast<QApplicationStateChangeEvent*>(event)->applicationState();
        // Only the first activation after a suspension sends the empty link; a mere change of
        // focus sends none.
        if (state == Qt::ApplicationSuspended)
            m_wasSuspended = true;
        else if (state == Qt::ApplicationActive && std::exchange(m_wasSuspended, false))
            emit linkReceived({});
    }
    if (event->type() != QEvent::FileOpen)
        return System::eventFilter(watched, event);
    emit linkReceived(static_cast<QFileOpenEvent*>(event)->url().toString(QUrl::FullyEncoded));
    return true;
}

void LocalSystem::quit() { QCoreApplication::quit(); }
