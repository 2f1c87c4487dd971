#pragma once

#include <QByteArray>
#include <QStringList>

namespace practice {

// The lessons that the library holds, as slides (960 x 720) and as pages.
struct Course
{
    enum Kind {
        Triangles,  // slides
        WaterCycle, // slides in which one arrow after the other lights up
        Fractions,  // any number of slides
        Arithmetic, // upright pages (595 x 842)
        Cards,      // broad pages (1020 x 765)
        Landscape   // one picture
    };
    Kind kind = Fractions;
    QString title;
    int count = 1; // of slides or pages

    QString titleOf(int number) const; // from 1
    QByteArray picture(int number) const;
};

} // namespace practice
