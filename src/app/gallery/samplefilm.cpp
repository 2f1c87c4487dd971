#include "app/gallery/samplefilm.h"

#include "practice/server/films.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

SampleFilm::SampleFilm() : m_player({m_outside.platform, Texts::bundle(), m_reports}) { be(u"p"_s, true); }

void SampleFilm::be(const QString& type, bool mayWrite)
{
    m_player.setUserType(type);
    m_player.setHasWritingControl(mayWrite);
}

void SampleFilm::play(int file, int second)
{
    const auto& chosen = practice::Films::files()[size_t(file)];
    m_player.seekValue = second;
    m_player.playMedia(mediaplayer::StreamingAddresses(m_outside.settings).of(chosen.path), u"wp"_s,
                       chosen.title, chosen.type);
    m_outside.time.advance(1s);
}

void SampleFilm::connect()
{
    m_player.playMedia(u"rtmp://busy.test/cfx/st/a"_s, u"wp"_s, u"Volcanoes"_s, u"mp4"_s);
}

void SampleFilm::fillLibrary()
{
    QStringList types;
    mediaplayer::MediaFiles files;
    for (const auto& file : practice::Films::files()) {
        if (!types.contains(file.type, Qt::CaseInsensitive))
            types.append(file.type);
        files[file.type.toLower()].push_back({file.title, file.path, file.type});
    }
    m_player.setLibListDataProviders(types, files);
}
