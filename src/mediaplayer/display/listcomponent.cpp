/*
 * Offers the account's files one type at a time and raises an event for the one chosen. The names
 * and the icon are worked out at each read from the last answer and the chosen type, so whatever
 * alters these has to emit changed().
 */
#include "mediaplayer/display/listcomponent.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

void ListComponent::ask()
{
    m_library.ask();
    emit changed();
}

void ListComponent::hear(std::optional<MediaList> answer)
{
    // Each answer selects its first type again, or an empty one if it has none; a failure keeps
    // the choice. Read before the move below, which gives the answer away.
    if (answer)
        m_type = answer->types.value(0);
    m_library.hear(std::move(answer));
    emit changed();
}

std::vector<MediaFile> ListComponent::shown() const
{
    const MediaList* const library = m_library.answer();
    // The keys are in small letters, so "MP4" finds "mp4". An unknown type gives an empty list.
    return library ? library->files.value(m_type.toLower()) : std::vector<MediaFile>();
}

void ListComponent::chooseType(const QString& type)
{
    m_type = type;
    emit changed();
}

QStringList ListComponent::files() const
{
    QStringList names;
    for (const MediaFile& file : shown())
        names.append(file.fileName);
    return names;
}

QString ListComponent::fileIcon() const
{
    const QString type = m_type.toLower();
    if (type == "flv"_L1)
        return u"flv"_s;
    return QStringList{u"wmv"_s, u"avi"_s, u"mov"_s, u"mpeg"_s, u"mp4"_s}.contains(type) ? u"video"_s
                                                                                         : u"audio"_s;
}

void ListComponent::chooseFile(int index)
{
    // The index counts in the same list that files() shows.
    const auto files = shown();
    if (index < 0 || index >= int(files.size()))
        return;
    const MediaFile& chosen = files[size_t(index)];
    raise(AddPlayLibFile{{chosen.fileName, m_addresses.of(chosen.path), m_type}});
    raise<CloseMediaLib>();
}

void ListComponent::refresh() { raise<RefreshMediaLib>(); }

void ListComponent::close() { raise<CloseMediaLib>(); }

} // namespace mediaplayer
