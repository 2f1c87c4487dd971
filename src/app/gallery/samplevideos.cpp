/*
 * Fills a real video roster with painted pictures instead of streams. People are added by name,
 * and stop, pause and maximize then find them by that same name. The clock it is given is a
 * stopped one.
 */
#include "app/gallery/samplevideos.h"

#include "app/gallery/samplelogic.h"
#include "base/writing.h"
#include "media/standins.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

SampleVideos::SampleVideos() : m_info(stoppedTime, m_settings), m_roster(m_info)
{
    const Texts& texts = Texts::bundle();
    m_roster.onUserRemoved = m_roster.onNumberOfVideos = [] {};
    m_roster.stack.own().setName(texts.text(u"alYou"_s));
    m_roster.stack.nobody().showStopped(texts.text(u"DVVidNotAvailable"_s));
    m_roster.inset.onPlaced = [](const QString&) {};
}

void SampleVideos::sendOwn()
{
    m_own.show(media::StandIns::paint({256, 144}, 754s));
    m_roster.stack.own().setOwnPicture(&m_own);
    // One's own picture takes the top only while nobody else is there; people added before keep
    // their place.
    if (!m_roster.stack.hasUsers())
        m_roster.showOnTop(m_roster.stack.own());
}

void SampleVideos::add(const QString& name, bool hasPicture)
{
    // The name serves as user id as well, so it must be different for each person.
    m_roster.addNewVideo({name, name, u"a"_s}, [&](VideoReceivingContainer& holder) {
        if (hasPicture)
            holder.picture()->show(media::StandIns::paint({640, 360}, 755s));
    });
}

void SampleVideos::stop(const QString& name)
{
    // The result is used unchecked, as in pause(), so the person must have been added before.
    m_roster.findVideoByUserId(name)->showStopped(isolated(name) + u' ' +
                                                  Texts::bundle().text(u"DVStoppedVid"_s));
}

void SampleVideos::pause(const QString& name) { m_roster.findVideoByUserId(name)->setPaused(true); }

void SampleVideos::maximize(const QString& name) { m_roster.maximize(name); }
