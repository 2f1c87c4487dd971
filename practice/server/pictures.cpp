/*
 * Paints simple PNG pictures whose colours follow from a name, so the same name gives the same
 * picture.
 */
#include "practice/server/pictures.h"

#include "practice/server/easel.h"

namespace practice {

namespace {

// Everything that belongs to one name has one colour.
QColor colorOf(const QString& name, int saturation, int value)
{
    // The fixed seed keeps Qt's random one for each process out of the hue, which the remainder
    // holds within 0 to 359.
    return QColor::fromHsv(int(qHash(name, 0) % 360), saturation, value);
}

} // namespace

QByteArray portrait(const QString& name)
{
    Easel easel({160, 160}, colorOf(name, 60, 235));
    // The second disc is centred below the lower edge, so only its top shows.
    easel.disc({80, 62}, 32, colorOf(name, 140, 150));
    easel.disc({80, 168}, 62, colorOf(name, 140, 150));
    return easel.finish("PNG");
}

QByteArray photo(const QString& name)
{
    Easel easel({320, 240}, colorOf(name, 70, 250));
    easel.disc({240, 60}, 26, 0xFFF176);
    easel.polygon({{0, 240}, {0, 170}, {90, 110}, {170, 180}, {240, 130}, {320, 190}, {320, 240}},
                  colorOf(name, 130, 150));
    return easel.finish("PNG");
}

} // namespace practice
