#pragma once

#include "recording/playback/track.h"
#include "recording/voices/recavcontainer.h"

namespace recording {

// The cameras and microphones of a past class: chooses who is on at a moment. The clock waits while they
// load, and follows them afterwards.
class FlvController final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording makes it")
    Q_PROPERTY(recording::RecAVContainer* container READ container CONSTANT)
public:
    // Without the document "mediaSync" nobody is heard. When somebody was on for longer than the session,
    // that lasts as long.
    FlvController(Playback& playback, Connections& connections);

    void open(const Tab&) override {}
    void apply(const EventRecord&) override {}
    void show(Time now) override;
    void beginAnew() override;
    void end() override { m_container.createRestoredView(); }
    void close() override { m_container.RecAVContainerRemoveAllVideos(); }
    void setMuted(bool muted) override { m_container.muteUnmuteVideos(muted); }
    std::optional<Time> time() const override;
    std::optional<Time> nextStream(Time now) const override { return m_list.nextStream(now); }
    QString describe() const override;

    bool hasStreams() const { return !m_list.flvInfoCollection.empty(); }
    RecAVContainer* container() { return &m_container; }

private:
    void getNewMediaInfo(Time now);
    void loadAnew();
    void goOn();

    Playback& m_playback;
    XMLParsed m_list;
    RecAVContainer m_container;
    Time m_now{0};
    std::optional<Time> m_nextMediaInfoTime{0}; // when somebody comes or goes
    Lifetime m_life;
};

} // namespace recording
