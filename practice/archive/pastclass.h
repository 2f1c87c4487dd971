#pragma once

#include "practice/habits/habits.h"
#include "practice/studio/tape.h"

#include <QMap>
#include <QString>

namespace practice {

using Attributes = std::vector<std::pair<QString, QString>>;
QString valueOf(const Attributes& attributes, QLatin1StringView name); // empty when it is absent
void setValue(Attributes& attributes, const QString& name, const QString& value);

// One thing that happened in a class, as its recording keeps it.
struct PastEvent
{
    std::chrono::milliseconds time{0}; // since the class began
    Attributes attributes;             // "s" tells what it was
    QString text;

    QString kind() const { return valueOf(attributes, QLatin1StringView("s")); }
    bool isOnBoard() const; // a shape, a text, or a stroke that somebody is drawing
};

// A tab while it was on show.
struct PastTab
{
    QString board; // the same when the class comes back to it
    std::chrono::milliseconds start{0};
    Attributes attributes;
    std::vector<PastEvent> before; // told of what the board held already, beside its shapes
    std::vector<PastEvent> events;
};

struct PastStream
{
    QString name; // with "_a_" in it only a voice
    Scene scene = Scene::Camera;
    std::chrono::seconds start{0}, end{0};
    QString person;
    int look = 0;
    std::chrono::seconds silentFrom{0}, silentTo{0}; // since it began: the microphone is off, nothing is sent
};

// A class that is over, with everything that its recording consists of.
struct PastClass
{
    std::chrono::milliseconds length{0};
    Attributes attributes; // of the whole recording
    bool isOlder = false;  // its streams are listed as recordings had them once
    std::vector<PastTab> tabs;
    std::vector<PastStream> streams; // in the order in which they begin
    std::vector<PastStream> others;  // shared screens and films; the tabs tell when they are on show
};

// Where the parts of a recording lie. The last four end as the names after them need it.
struct PastPlaces
{
    QString documents, streams, pictures, shareFiles;
};

QByteArray writeConfiguration(const PastPlaces& places, const Habits& habits = Habits::none());
// The list of what there is, and all that it names, by path.
QMap<QString, QByteArray> writeDocuments(const PastClass& past, const QString& id,
                                         const Habits& habits = Habits::none());

} // namespace practice
