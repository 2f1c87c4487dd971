#pragma once

#include <QtGlobal>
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
