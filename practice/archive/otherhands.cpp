/*
 * Rewrites a finished class into the form in which other programs would have noted it, one habit
 * at a time. notedByOthers() works on its own copy and runs the helpers for those habits that are
 * set; they change attributes, move events or rename streams, and leave the writing of documents
 * to others. The order of the steps counts, because later ones copy or fill in what earlier ones
 * have left.
 */
#include "practice/archive/otherhands.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// Visits the events in the order of the tabs, which the counting in renamePictures() relies on.
// What stands in a tab's `before` is not touched.
template <class Change>
void changeAll(PastClass& past, Change change)
{
    for (PastTab& tab : past.tabs) {
        for (PastEvent& event : tab.events)
            change(event);
    }
}

void sayWhoIsInNoGroup(PastEvent& event)
{
    if (event.isOnBoard() && valueOf(event.attributes, "g"_L1).isEmpty())
        event.attributes.emplace_back(u"g"_s, u"n"_s);
}

void addEmpty(Attributes& attributes, std::initializer_list<const char*> names)
{
    for (const char* const name : names) {
        // An absent field and an empty one look the same here; setValue() adds the first and
        // leaves the second as it is, so no name comes to stand twice.
        if (valueOf(attributes, QLatin1StringView(name)).isEmpty())
            setValue(attributes, QString::fromLatin1(name), {});
    }
}

void renamePictures(PastClass& past)
{
    int count = 0;
    changeAll(past, [&](PastEvent& event) {
        const QString path = valueOf(event.attributes, "src1"_L1);
        if (path.isEmpty())
            return;
        // Only pictures other than ".png" are counted: a first "apple.jpg" becomes
        // "pictures\apple.JPG", the next "pear.jpg" becomes "pictures\pear.jpeg".
        const QString ending = path.endsWith(".png"_L1) ? u".PNG"_s : count++ % 2 ? u".jpeg"_s : u".JPG"_s;
        setValue(event.attributes, u"src1"_s, u"pictures\\"_s + path.section(u'.', 0, -2) + ending);
    });
}

void nameStreams(PastClass& past, const QString& films)
{
    changeAll(past, [&](PastEvent& event) {
        const QString file = valueOf(event.attributes, "mURL"_L1).section(u'/', -1);
        // The address is joined without a slash, so `films` has to bring its own. Events without
        // an "mURL" fail this test too.
        if (file.endsWith(".mp4"_L1)) // the others are played from where their files lie
            setValue(event.attributes, u"mURL"_s, films + "mp4:"_L1 + file);
    });
}

// Each tab tells what was done last with a film or a shared screen, and with the media player.
void repeatLastFilms(PastClass& past)
{
    static const QStringList films{u"vPlayer"_s, u"yPlayer"_s, u"lv"_s, u"screen"_s};
    // Both point into the events of earlier tabs. That holds because this loop changes values in
    // events but never adds or removes one.
    const PastEvent *film = nullptr, *media = nullptr;
    for (PastTab& tab : past.tabs) {
        // Told before the tab's own events are looked at, so a tab repeats what came before it and
        // the first tab repeats nothing.
        if (film) {
            const auto value = [&](QLatin1StringView name) { return valueOf(film->attributes, name); };
            // "k" is in seconds, the event's time in milliseconds: an event at 65000 with a "k" of
            // 20 gives a "vt" of 45000. A "k" that is absent counts as 0.
            const auto begin = film->time - std::chrono::seconds(value("k"_L1).toInt());
            const std::pair<QString, QString> told[] = {{u"vs"_s, film->kind()},
                                                        {u"vn"_s, value("n"_L1)},
                                                        {u"vu"_s, value("u"_L1)},
                                                        {u"va"_s, value("a"_L1)},
                                                        {u"k"_s, value("k"_L1)},
                                                        {u"st"_s, value("st"_L1)},
                                                        {u"vt"_s, QString::number(begin.count())}};
            tab.attributes.insert(tab.attributes.end(), std::begin(told), std::end(told));
        }
        if (media) {
            for (const auto& [name, value] : media->attributes) {
                if (name != "s"_L1 && name != "n"_L1)
                    tab.attributes.emplace_back(u't' + name, value);
            }
        }
        for (PastEvent& event : tab.events) {
            // Emptied here, the action is also empty in the "va" of the tabs that repeat this
            // event.
            if (event.kind() == "screen"_L1 && valueOf(event.attributes, "a"_L1) == "c"_L1)
                setValue(event.attributes, u"a"_s, {});
            if (films.contains(event.kind()))
                film = &event;
            else if (event.kind() == "mp"_L1)
                media = &event;
        }
    }
}

// What was told in the moment in which a tab came on show is told as if it had been so before.
void tellBefore(PastTab& tab)
{
    static const QStringList kinds{u"rn"_s, u"cc"_s, u"g"_s, u"scrl"_s};
    const auto isBefore = [&](const PastEvent& event) {
        return event.time == tab.start && kinds.contains(event.kind());
    };
    // Copied before they are erased, and in their order. held() puts them in front of the shapes,
    // so they move from the session into the tab's previous document.
    std::copy_if(tab.events.begin(), tab.events.end(), std::back_inserter(tab.before), isBefore);
    std::erase_if(tab.events, isBefore);
}

} // namespace

PastClass notedByOthers(PastClass past, const Habits& habits, const QString& films)
{
    if (habits[Habit::shapesInGroupN])
        changeAll(past, sayWhoIsInNoGroup);
    if (habits[Habit::otherPictureEndings])
        renamePictures(past);
    // Has to come before the films are repeated, so that "tmURL" is copied from the new address.
    if (habits[Habit::filmsByStreamAddress])
        nameStreams(past, films);
    if (habits[Habit::lastFilmsRepeated])
        repeatLastFilms(past);
    for (PastTab& tab : past.tabs) {
        if (habits[Habit::whiteLeftEmpty] && valueOf(tab.attributes, "c"_L1) == "16777215"_L1)
            setValue(tab.attributes, u"c"_s, {});
        if (habits[Habit::namesInPreviousContent])
            tellBefore(tab);
    }
    // Comes after the steps above, which append "g", "vu" and "tmURL" without looking for them;
    // fields filled in earlier would then stand twice.
    if (habits[Habit::emptyFields]) {
        for (PastTab& tab : past.tabs)
            addEmpty(tab.attributes, {"src", "tt", "sn", "vu", "tmURL"});
        changeAll(past, [](PastEvent& event) {
            if (event.isOnBoard())
                addEmpty(event.attributes, {"a", "fc", "g", "lc", "ls", "r"});
        });
    }
    // The mark makes writeDocuments() choose the older list, and the new names also reach its "pm"
    // fields.
    if (habits[Habit::speakersByKindOfStream]) {
        past.isOlder = true; // only such lists tell the kind
        for (PastStream& stream : past.streams)
            stream.name.prepend(u"mp4:"_s);
    }
    return past;
}

} // namespace practice
