#pragma once

#include "display/node.h"

#include <limits>
#include <vector>

struct StoredRecord;

// What a shape's last record tells of its place among the others. Whoever joins later knows no more, and has
// to see the same on top as those who were here all the time.
struct Place
{
    static constexpr double unconfirmed = std::numeric_limits<double>::infinity();

    quint32 index = 0;    // on the canvas of whoever wrote the record
    bool isMoved = false; // there; else it is new, or back
    double timeStamp = 0; // of the server, which may give a new one with each record
    size_t author = 0;    // who drew the shape
    quint64 number = 0;   // which counts what he draws

    bool operator==(const Place&) const = default;
};
Place placeOf(const StoredRecord& record);

// The shapes by their places, from the bottom up. `lowest` is the index of one on an empty canvas.
std::vector<size_t> stacked(const std::vector<Place>& places, size_t lowest);

// The same for a canvas on which they come and go: only what was stored since the oldest change is laid anew.
class Stacking
{
public:
    struct Laid
    {
        display::Node* shape;
        Place place;
    };
    void add(display::Node& shape, const Place& place, ptrdiff_t height); // among the others
    void replace(const display::Node& shape, const Place& place);         // its place
    void remove(const display::Node& shape);                              // before it leaves the canvas
    void arrange(size_t lowest);
    const std::vector<Laid>& pile() const { return m_pile; }

private:
    std::vector<Laid>::iterator find(const display::Node& shape);
    void lay(const Laid& shape);

    std::vector<Laid> m_pile;
    double m_since = Place::unconfirmed; // the oldest change
    size_t m_lowest = 0;
};
