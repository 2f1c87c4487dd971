/*
 * Builds the tracks that play a class and wires them to one another. Each goes through add(),
 * which gives the track to the Parts and its bare pointer to the views under the same name.
 * Signals of the movie and the media player drive the windows, while the shared screen and the
 * voices use one set of connections. A class of the kind Chat gets no voices.
 */
#include "recording/screen/parts.h"

#include "recording/board/recordedboard.h"
#include "recording/chat/chatcontainer.h"
#include "recording/films/movieplayer.h"
#include "recording/films/newmediaplayer.h"
#include "recording/share/sharedscreen.h"
#include "recording/voices/flvcontroller.h"
#include "recording/voices/videocontainerbox.h"
#include "recording/windows/playbackwindows.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

// The reference stays good when the vector grows or the Parts are moved, since the track itself
// lies on the heap. It ends with its entry in tracks, and so does the pointer in views.
template <class T>
T& add(Parts& parts, const QString& name, std::unique_ptr<T> track)
{
    T& added = *track;
    parts.tracks.push_back({name, std::move(track)});
    parts.views.insert(name, QVariant::fromValue<QObject*>(&added));
    return added;
}

// Films and the media player have windows that come and go as the class saw them.
PlaybackWindows& addWindows(Parts& parts, const Playback& playback, MoviePlayer& movie, NewMediaPlayer& media)
{
    auto& windows = add(parts, u"windows"_s,
                        std::make_unique<PlaybackWindows>(playback.platform.scheduler, Texts::bundle(),
                                                          playback.session.kind == Session::Video));
    QObject::connect(&movie, &MoviePlayer::changed, &windows,
                     [&] { windows.showMovie(movie.isShown(), movie.box()); });
    // With windows as the context the connection ends when they go, so the captured reference
    // isn't used after them.
    QObject::connect(&media, &NewMediaPlayer::changed, &windows, [&] {
        // The two enums are matched by name, so their numbers needn't agree; what is neither
        // maximized nor minimized counts as normal.
        const auto state = media.window() == NewMediaPlayer::Maximized   ? LiteWindowBox::Maximized
                           : media.window() == NewMediaPlayer::Minimized ? LiteWindowBox::Minimized
                                                                         : LiteWindowBox::Normal;
        windows.showMediaPlayer(media.isShown(), state);
    });
    return windows;
}

} // namespace

Parts makeParts(Playback& playback)
{
    Parts parts;
    add(parts, u"board"_s, std::make_unique<RecordedBoard>(playback));
    add(parts, u"chat"_s,
        std::make_unique<ChatContainer>(playback.documents, Texts::bundle().text(u"recChatMissing"_s)));
    auto& movie = add(parts, u"movie"_s, std::make_unique<MoviePlayer>(playback, MovieScene::Movies));
    add(parts, u"liveVideo"_s, std::make_unique<MoviePlayer>(playback, MovieScene::LiveVideo));
    auto& media = add(parts, u"mediaPlayer"_s, std::make_unique<NewMediaPlayer>(playback));
    // The tracks get a plain reference to it, so parts.servers has to keep it for as long as they
    // live.
    const auto connections = std::make_shared<Connections>(playback);
    parts.servers = connections;
    add(parts, u"share"_s, std::make_unique<SharedScreen>(playback, *connections));
    auto& windows = addWindows(parts, playback, movie, media);
    if (playback.session.kind != Session::Chat) {
        auto& voices = add(parts, u"voices"_s, std::make_unique<FlvController>(playback, *connections));
        new VideoContainerBox(*windows.video(), *voices.container());
        QObject::connect(&windows, &PlaybackWindows::replayed, voices.container(),
                         &RecAVContainer::createRestoredView);
        parts.views.insert(u"connection"_s, QVariant::fromValue<QObject*>(&connections->notice()));
        if (voices.hasStreams()) // otherwise nobody has to wait for their server
            connections->open();
    }
    return parts;
}

} // namespace recording
