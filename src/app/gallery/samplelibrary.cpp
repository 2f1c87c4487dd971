#include "app/gallery/samplelibrary.h"

#include "shell/texts.h"

using namespace Qt::StringLiterals;

SampleLibrary::SampleLibrary()
    : m_library(
          m_room.http(), {u"http://127.0.0.1/content"_s, u"1"_s, u"1"_s, u"1"_s},
          [](const QString& key) { return Texts::bundle().text(key); }, [](int, const QStringList&) {},
          {[](const ContentInfo&) { return false; }, [](const ContentInfo&) {}, [] {}})
{
    m_time.settle();
}

void SampleLibrary::tapFolders(const QList<int>& rows)
{
    for (const int row : rows) {
        m_library.tree()->tap(row);
        m_time.settle();
    }
}

void SampleLibrary::search(const QString& text)
{
    m_library.search(text);
    m_time.settle();
}

void SampleLibrary::breakDown()
{
    m_room.setSilent(true);
    m_library.refresh();
    m_time.advance(1min);
}
