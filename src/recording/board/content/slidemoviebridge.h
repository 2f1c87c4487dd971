#pragma once

#include "recording/board/content/slidemovie.h"

namespace recording {

// Shows one slide of an older presentation. Such a slide is a film that takes commands; what plays it is part
// of this program and is spoken to as the film of old was: by an address that says everything, and messages.
class SlideMovieBridge final : public EventTarget
{
public:
    struct SlideLoadDone
    {
        static constexpr auto name = "SlideLoadDone";
    };
    struct ResizeSlide
    {
        static constexpr auto name = "ResizeSlide";
    };
    struct SlideToJump
    {
        static constexpr auto name = "SlideToJump";
    };
    struct LinkTipChanged
    {
        static constexpr auto name = "linkTipChanged";
    };
    struct SlideMissing // it has been asked for often enough
    {
        static constexpr auto name = "SlideMissing";
    };

    // What a slide begins with.
    struct Start
    {
        QString path;
        bool plays = false;
        int slide = 0;
        int frame = 1;
        QSizeF area{-1, -1}, size{-1, -1};
        bool isScaled = false;
    };
    SlideMovieBridge(const PlayerSettings& settings, LocalChannel& channel, const QString& basePath)
        : m_settings(settings), m_channel(channel), m_basePath(basePath)
    {}

    void InitPlayer(const Start& start);
    // Commands that come before the film has said its first word are lost.
    void SoundOnOff(bool mute);
    void NextAnimation(int frame, int slide, bool mute, int animation = 0);
    void PreviousAnimation(int frame, int slide, bool mute, int animation = 0);
    void StartSlide(bool mute, bool plays = false, int frame = 0);
    void MakeSlideToStart(); // nobody asks for it yet
    void ScaleSlide(QSizeF slide, QSizeF area);

    display::NodePtr picture() const { return m_movie ? m_movie->picture() : nullptr; }
    const QString& movieAddress() const { return m_address; }
    int AnimationIndex() const { return m_animation; } // the deck counts them itself; nobody asks yet
    QSizeF movieSize() const { return m_size; }
    int slideToJumpNo() const { return m_slideToJump; }
    const QString& linkTip() const { return m_linkTip; } // where the link leads that the pointer is over
    bool isStill() const { return !m_movie || m_movie->isStill(); }
    bool isLoading() const { return m_isLoading; }
    bool isMissing() const { return m_isMissing; }

private:
    void hear(const QString& call, const QVariantMap& fields);
    void load();
    void loadAgain(int slide);
    void send(const QString& command, const QVariantMap& fields = {});

    const PlayerSettings& m_settings;
    LocalChannel& m_channel;
    const QString m_basePath;
    Start m_start;
    QString m_address, m_movieName;
    int m_failures = 0;
    int m_animation = 0;
    int m_slideToJump = 0;
    QString m_linkTip;
    QSizeF m_size;
    bool m_isConnected = false;
    bool m_isLoading = false;
    bool m_isMissing = false;
    LocalChannel::End m_end;
    std::unique_ptr<SlideMovie> m_movie;
};

} // namespace recording
