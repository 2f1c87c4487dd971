#include "mediaplayer/display/ytplayer.h"

#include "device/settings.h"

#include <QUrlQuery>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

constexpr auto progressTime = 50ms;
constexpr qsizetype idLength = 11;
const QString invalidLink = u"Video URL contains invalid parameters. Please insert a correct URL."_s;

// In what the service tells in a reply, "+" is a blank.
QString field(const QUrlQuery& fields, const QString& name)
{
    return QUrl::fromPercentEncoding(
        fields.queryItemValue(name, QUrl::FullyEncoded).replace(u'+', u' ').toUtf8());
}

} // namespace

void YTPlayer::init()
{
    m_isReady = false;
    m_progress.cancel();
    m_player = m_uses.make(m_uses.settings.text(u"videoServicePlayer"_s, u"https://video.example"_s) +
                           u"/apiplayer?version=3"_s);
    m_player->onReady = [this] {
        m_isReady = true;
        raise<YtPlayerReady>();
    };
    m_player->onLoadFailed = [this] {
        strErrMsg =
            u"Seems like there is some problem with your internet connection or the YouTube video is blocked."_s;
        raise<YtPlayerError>();
    };
    m_player->onError = [this](int code) { hearError(code); };
    m_player->onStateChange = [this](int) { hearState(); };
    m_player->onPressed = [this] { raise<YtPlayerClick>(); };
}

QString YTPlayer::idOf(const QString& link) const
{
    if (!link.contains("http://"_L1) && !link.contains("https://"_L1))
        return link;
    QString id = link;
    const QString shortLinks = m_uses.settings.text(u"videoServiceShort"_s, u"v.example"_s) + u'/';
    for (const QString& mark : {u"v="_s, u"/v/"_s, shortLinks, u"/embed/"_s}) {
        if (const qsizetype at = id.indexOf(mark); at >= 0)
            id = id.mid(at + mark.size());
    }
    return id.section(u'&', 0, 0).section(u'?', 0, 0);
}

void YTPlayer::loadNewVideo(const QString& link, int startSecond)
{
    const QString id = idOf(link);
    if (id.size() != idLength) {
        strErrMsg = invalidLink;
        fail(u"2"_s);
    } else if (isReady()) {
        m_isNewCall = true;
        m_videoId = id;
        m_player->loadVideoById(id, startSecond);
    }
}

void YTPlayer::playVideo()
{
    if (isReady())
        m_player->playVideo();
}

void YTPlayer::pauseVideo()
{
    if (isReady())
        m_player->pauseVideo();
}

void YTPlayer::stopVideo()
{
    if (isReady())
        m_player->stopVideo();
}

void YTPlayer::seekVideo(double second, bool allowSeekAhead)
{
    if (isReady() && second <= getVidDuration)
        m_player->seekTo(second, allowSeekAhead);
}

void YTPlayer::updateVolume(int percent)
{
    m_volume = percent;
    if (isReady())
        m_player->setVolume(percent);
}

void YTPlayer::mute()
{
    if (isReady() && !m_player->isMuted())
        m_player->mute();
}

void YTPlayer::unMute()
{
    if (!isReady() || !m_player->isMuted())
        return;
    m_player->setVolume(m_volume);
    m_player->unMute();
}

void YTPlayer::changePlayerSize(const QSizeF& size)
{
    if (isReady())
        m_player->setSize(size);
}

void YTPlayer::clearVideo()
{
    stopVideo();
    if (isReady())
        m_player->destroy();
    m_progress.cancel();
}

// How it plays ----------------------------------------------------------------------------------------------

void YTPlayer::hearState()
{
    const QString state = QString::number(m_player->getPlayerState());
    if (std::exchange(getYTState, state) == state)
        return;
    if (state == "0"_L1) {
        m_progress.cancel();
        m_isNewCall = true;
    } else if (state == "1"_L1 && std::exchange(m_isNewCall, false)) {
        getVidDuration = m_player->getDuration();
        getCurrentTime = m_player->getCurrentTime();
        if (!m_progress.active())
            m_progress = m_uses.scheduler.every(progressTime, [this] { watch(); });
    }
    raise<YtPlayerStateChange>();
}

void YTPlayer::watch()
{
    getVideoFileStartBytes = m_player->getVideoStartBytes();
    getVideoFileBytesLoaded = m_player->getVideoBytesLoaded();
    getVideoFileTotalBytes = m_player->getVideoBytesTotal();
    getCurrentTime = m_player->getCurrentTime();
    raise<YtPlayerProgress>();
}

// What is wrong ---------------------------------------------------------------------------------------------

void YTPlayer::fail(const QString& code)
{
    getErrCode = code;
    m_videoId.clear();
    raise<YtPlayerError>();
}

void YTPlayer::hearError(int code)
{
    if (code == 0) {
        askWhy();
        return;
    }
    if (code == 2)
        strErrMsg = invalidLink;
    else if (code == 100)
        strErrMsg = u"Video not found. It might have been removed or marked as private."_s;
    else if (code == 101 || code == 150)
        strErrMsg =
            u"The video cannot be played because its owner does not allow playback in the embedded player."_s;
    fail(QString::number(code));
}

void YTPlayer::askWhy()
{
    QUrl address(m_uses.settings.text(u"videoServiceInfo"_s, u"https://video.example"_s) +
                 u"/get_video_info"_s);
    address.setQuery(u"splay=1&el=embedded&video_id="_s +
                     QString::fromLatin1(QUrl::toPercentEncoding(m_videoId)));
    m_question = m_uses.http.send({.url = address}, [this](const HttpReply& reply) {
        if (reply.ok())
            readReason(reply.body);
        else
            m_videoId.clear();
    });
}

void YTPlayer::readReason(const QByteArray& reply)
{
    const QUrlQuery fields(QString::fromUtf8(reply));
    getErrCode = field(fields, u"errorcode"_s);
    m_videoId.clear();
    if (!fields.hasQueryItem(u"reason"_s))
        return;
    QString reason = field(fields, u"reason"_s).section(u"<br"_s, 0, 0);
    if (!reason.contains(u'.'))
        reason += u'.';
    if (getErrCode == "2"_L1)
        strErrMsg = invalidLink;
    else if (QStringList{u"100"_s, u"101"_s, u"150"_s}.contains(getErrCode))
        strErrMsg = reason;
    raise<YtPlayerError>();
}

} // namespace mediaplayer
