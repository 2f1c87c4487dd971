#pragma once

#include "live/playedstream.h"
#include "live/receiverquality.h"
#include "media/picture.h"

#include <QPointer>

// One user's tile in the video window: his picture under his name, or why there is none.
class VideoReceivingContainer : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the video window makes it")
    Q_PROPERTY(QString name READ name NOTIFY changed)
    Q_PROPERTY(media::Picture* picture READ picture NOTIFY changed)
    Q_PROPERTY(bool isOwn READ isOwn CONSTANT)
    Q_PROPERTY(bool isNobody READ isNobody CONSTANT)
    Q_PROPERTY(bool isStopped READ isStopped NOTIFY changed)
    Q_PROPERTY(QString stoppedText READ stoppedText NOTIFY changed)
    Q_PROPERTY(bool isPaused READ isPaused NOTIFY changed)
public:
    enum class Kind {
        User,
        Own,   // shows the camera itself, never a stream
        Nobody // stands where no video is
    };
    explicit VideoReceivingContainer(Kind kind, QString id = {}) : id(std::move(id)), m_kind(kind) {}

    QString id; // of the user
    QString userType;
    bool isIPadUserExist = false;
    std::shared_ptr<PlayedStream> myNs; // none while nothing is played
    std::unique_ptr<ReceiverQuality> quality;
    void play(std::shared_ptr<PlayedStream> stream);
    void receiveVideo(bool on);

    void setName(const QString& name);
    void setOwnPicture(media::Picture* picture);
    void start();                          // his video runs
    void showStopped(const QString& text); // he has stopped it
    void showMissing(const QString& text); // until a picture comes
    void setPaused(bool paused);           // this user doesn't want to see it

    bool isPlaying() const { return !m_isStopped; }
    bool receivesVideo() const { return m_receivesVideo; }
    bool isMissing() const { return m_isMissing; }
    const QString& name() const { return m_name; }
    media::Picture* picture() { return m_kind == Kind::Own ? m_ownPicture.data() : &m_picture; }
    bool isOwn() const { return m_kind == Kind::Own; }
    bool isNobody() const { return m_kind == Kind::Nobody; }
    bool isStopped() const { return m_isStopped; }
    const QString& stoppedText() const { return m_stoppedText; }
    bool isPaused() const { return m_isPaused; }

signals:
    void changed();

private:
    Kind m_kind;
    QString m_name, m_stoppedText;
    bool m_isStopped = false, m_isMissing = false, m_isPaused = false, m_receivesVideo = true;
    media::Picture m_picture;
    QPointer<media::Picture> m_ownPicture;
};
