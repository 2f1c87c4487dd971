#include "recording/screen/parts.h"

#include "recording/board/recordedboard.h"
#include "recording/chat/chatcontainer.h"
#include "recording/films/movieplayer.h"
#include "recording/films/newmediaplayer.h"
#include "recording/voices/flvcontroller.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

template <class T>
T& add(Parts& parts, const QString& name, std::unique_ptr<T> track)
{
    T& added = *track;
    parts.tracks.push_back({name, std::move(track)});
    parts.views.insert(name, QVariant::fromValue<QObject*>(&added));
    return added;
}

} // namespace

Parts makeParts(Playback& playback)
{
    Parts parts;
    add(parts, u"board"_s, std::make_unique<RecordedBoard>(playback));
    add(parts, u"chat"_s, std::make_unique<ChatContainer>(playback.documents));
    add(parts, u"movie"_s, std::make_unique<MoviePlayer>(playback, MovieScene::Movies));
    add(parts, u"liveVideo"_s, std::make_unique<MoviePlayer>(playback, MovieScene::LiveVideo));
    add(parts, u"mediaPlayer"_s, std::make_unique<NewMediaPlayer>(playback));
    if (playback.session.kind != Session::Chat) {
        const auto connections = std::make_shared<Connections>(playback);
        parts.servers = connections;
        add(parts, u"voices"_s, std::make_unique<FlvController>(playback, *connections));
        parts.views.insert(u"connection"_s, QVariant::fromValue<QObject*>(&connections->notice()));
        connections->open();
    }
    return parts;
}

} // namespace recording
