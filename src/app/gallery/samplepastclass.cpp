/*
 * Rebuilds a past class as it stood at a given second. A practice lesson is written out to
 * documents, which are parsed back into a session, and the chat then receives the events up to
 * that second. The film window is driven apart from this, through its own loader.
 */
#include "app/gallery/samplepastclass.h"

#include "practice/archive/pastlessons.h"

using namespace Qt::StringLiterals;
using namespace practice;

void SamplePastClass::openLesson(int second) { open(pastlessons::triangles(), second); }
void SamplePastClass::openQuiz(int second) { open(pastlessons::quiz(), second); }

void SamplePastClass::open(const PastLesson& lesson, int second)
{
    // Cleared first, so that documents of a lesson opened earlier don't mix with the new ones.
    m_documents.clear();
    const auto documents = writeDocuments(lesson.make({}), {});
    // A key loses everything from its first dot on, so "session.xml" would be filed as "session",
    // the name looked up below. A document that can't be read becomes an empty node.
    for (auto document = documents.cbegin(); document != documents.cend(); ++document)
        m_documents.insert(document.key().section(u'.', 0, 0), XmlNode::read(*document).value_or(XmlNode()));
    m_session = recording::Session::read(m_documents[u"session"_s]);
    const recording::Time now = std::chrono::seconds(second);
    const recording::Tab& tab = m_session.tabs[size_t(m_session.tabAt(now))];
    m_chat.open(tab);
    for (const recording::EventRecord& record : tab.records) {
        // A record at exactly the chosen second still counts. Later ones are skipped rather than
        // ending the loop, so the result doesn't rest on their order.
        if (record.time() <= now)
            m_chat.apply(record);
    }
    m_chat.show(now);
}

void SamplePastClass::showFilm() { m_windows.showMovie(true, {60, 60, 400, 240}); }

void SamplePastClass::load(int percent)
{
    WindowBoxLoader& loader = *m_windows.movie()->loader();
    loader.setProgressLoaderState();
    loader.setPercentage(percent);
}

void SamplePastClass::failToLoad(const QString& reason)
{
    WindowBoxLoader& loader = *m_windows.movie()->loader();
    loader.setFailureReason(reason);
    loader.setFailState();
}

void SamplePastClass::hoverFilm()
{
    WindowBox& film = *m_windows.movie();
    film.allowSmallMinimizeWindow = true;
    film.hover(true);
}
