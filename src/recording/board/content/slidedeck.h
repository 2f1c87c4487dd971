#pragma once

#include <QSizeF>
#include <QString>
#include <optional>
#include <vector>

namespace recording {

// A presentation of the older form: each slide is a film, in which clicks begin one step after the other.
struct SlideDeck
{
    struct Slide
    {
        int id = 0;
        QString title;
        QString path;             // of its film
        int totalFrames = 0;      // of the film
        std::vector<int> steps;   // the frames at which they begin
        bool playsAtOnce = false; // its first animation waits for no click
    };
    QSizeF size{720, 540};
    std::vector<Slide> slides;

    static std::optional<SlideDeck> read(const QByteArray& document); // nothing without slides

    // Which slide is on, and how many of its steps have been played.
    struct Place
    {
        int slide = 0, step = 0;
        bool operator==(const Place&) const = default;
    };
    // What somebody did, and where he began: he went on ("n"), back ("p") or chose a slide ("c").
    struct Action
    {
        Place from;
        int steps = 0; // that the slide has
        QString way;
        bool operator==(const Action&) const = default;
    };
    Place after(const Action& action) const; // of a deck that nobody could read, as far as that tells
    int frameOf(const Place& place) const;
    const Slide* find(int slide) const; // none beyond the last

    static constexpr int most = 100'000; // slides, steps and frames, whatever a document or a record says
};

} // namespace recording
