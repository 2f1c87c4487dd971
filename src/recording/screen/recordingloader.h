#pragma once

#include "recording/playback/playback.h"

namespace recording {

struct Loaded
{
    static constexpr auto name = "loaded";
};
struct MoreLoaded // a part of a document, or an answer
{
    static constexpr auto name = "moreLoaded";
};
struct MainFileMissing // nobody knows what belongs to the recording
{
    static constexpr auto name = "mainFileMissing";
};
struct OtherFileMissing // it can't be played without this document
{
    static constexpr auto name = "otherFileMissing";
};

// Fetches what a recording consists of, one document after another. Ends with one of the events above.
class RecordingLoader final : public EventTarget
{
public:
    static constexpr int configurationTries = 4;
    static constexpr auto configurationPause = 1500ms;

    explicit RecordingLoader(Playback& playback) : m_playback(playback) {}
    void load(const QString& location, const QString& id);
    void stop();

private:
    void loadConfiguration();
    void loadResources();
    void loadNext();
    bool isNeeded(const QString& document) const;
    void take(const QString& name, const HttpReply& reply);
    void finish();
    void fetch(const QString& address, HttpClient::Done done);

    Playback& m_playback;
    QString m_location, m_id;
    std::vector<Resource> m_documents; // still to come, the last one first
    int m_configurationTries = 0;
    HttpCall m_call;
    QByteArray m_loaded; // of the document that is coming
    Timer m_again;
};

} // namespace recording
