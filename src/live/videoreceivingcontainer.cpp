#include "live/videoreceivingcontainer.h"

void VideoReceivingContainer::play(std::shared_ptr<PlayedStream> stream)
{
    myNs = std::move(stream);
    if (!myNs)
        return;
    myNs->player->receiveVideo(m_receivesVideo);
    // The last picture stays until the new stream has one: each switch of a microphone begins a new stream.
    media::Picture& source = myNs->player->picture();
    connect(&source, &media::Picture::changed, this, [this, &source] {
        source.want(m_picture.wantedSize());
        if (source.image().isNull())
            return;
        if (m_isMissing)
            start();
        m_picture.show(source.image(), source.size());
    });
}

void VideoReceivingContainer::receiveVideo(bool on)
{
    m_receivesVideo = on;
    if (myNs)
        myNs->player->receiveVideo(on);
}

void VideoReceivingContainer::setName(const QString& name)
{
    m_name = name;
    emit changed();
}

void VideoReceivingContainer::setOwnPicture(media::Picture* picture)
{
    m_ownPicture = picture;
    emit changed();
}

void VideoReceivingContainer::start()
{
    m_isStopped = m_isMissing = false;
    emit changed();
}

void VideoReceivingContainer::showStopped(const QString& text)
{
    m_isStopped = true;
    m_isMissing = false;
    m_stoppedText = text;
    m_picture.clear();
    emit changed();
}

void VideoReceivingContainer::showMissing(const QString& text)
{
    showStopped(text);
    m_isMissing = true;
}

void VideoReceivingContainer::setPaused(bool paused)
{
    m_isPaused = paused;
    emit changed();
}
