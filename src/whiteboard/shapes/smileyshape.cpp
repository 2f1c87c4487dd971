#include "whiteboard/shapes/smileyshape.h"

#include "whiteboard/shapes/ratiofield.h"

using namespace Qt::StringLiterals;

QString SmileyShape::type() const { return ratioField(shapeInfo->shapeRatios, 4).toString(); }

void SmileyShape::DrawShape()
{
    static const QStringList kinds = {
        u"winkSmiley"_s,    u"smileSmiley"_s,   u"bigSmileSmiley"_s,  u"tongueSmiley"_s,
        u"shockedSmiley"_s, u"thinkSmiley"_s,   u"sadSmiley"_s,       u"roundEyeSmiley"_s,
        u"wavyLipSmiley"_s, u"goggleSmiley"_s,  u"angrySmiley"_s,     u"weepingSmiley"_s,
        u"starSmiley"_s,    u"thumbUpSmiley"_s, u"thumbDownSmiley"_s, u"clapSmiley"_s};
    if (!kinds.contains(shapeInfo->shapeType))
        return;
    const QImage image(u":/stamps/%1.png"_s.arg(shapeInfo->shapeType));
    const auto picture = std::make_shared<display::Node>(u"picture"_s); // a child: it covers the frame
    picture->draw(stretched(image));
    add(picture);
}
