/*
 * Reads the built-in SVG pictures at a fixed size, keeps each one by its name, and finds the
 * picture of a smiley by the smiley's place in a list.
 */
#include "skins/ipadembededicon.h"

#include <QHash>
#include <QImageReader>

using namespace Qt::StringLiterals;

QImage IPadEmbededIcon::image(const QString& name)
{
    static QHash<QString, QImage> drawn;
    const auto known = drawn.constFind(name);
    if (known != drawn.cend())
        return *known;
    QImageReader reader(u":/pictures/%1.svg"_s.arg(name));
    reader.setScaledSize(reader.size().scaled(256, 256, Qt::KeepAspectRatio));
    // A failed read is kept too, as a null image, so it isn't tried again.
    return *drawn.insert(name, reader.read());
}

QString IPadEmbededIcon::smileyFor(const QString& shapeType)
{
    static const QStringList order{
        u"winkSmiley"_s,    u"smileSmiley"_s,   u"bigSmileSmiley"_s,  u"tongueSmiley"_s,
        u"shockedSmiley"_s, u"thinkSmiley"_s,   u"sadSmiley"_s,       u"roundEyeSmiley"_s,
        u"wavyLipSmiley"_s, u"goggleSmiley"_s,  u"angrySmiley"_s,     u"weepingSmiley"_s,
        u"starSmiley"_s,    u"thumbUpSmiley"_s, u"thumbDownSmiley"_s, u"clapSmiley"_s,
    };
    const auto index = order.indexOf(shapeType);
    // The order of the list must match the pictures' numbers: thumbUpSmiley has index 13 and gives
    // logoClass14.
    return index < 0 ? QString() : u"logoClass%1"_s.arg(index + 1);
}
