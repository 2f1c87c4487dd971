#include "whiteboard/shapes/smileyshape.h"

#include "drawing/pictures.h"
#include "drawing/ratios.h"

using namespace Qt::StringLiterals;

QString SmileyShape::type() const { return ratios::field(shapeInfo->shapeRatios, 4).toString(); }

void SmileyShape::DrawShape()
{
    const drawing::Operations stamp = drawing::stamp(shapeInfo->shapeType, box());
    if (stamp.empty())
        return;
    const auto picture = std::make_shared<display::Node>(u"picture"_s); // a child: it covers the frame
    picture->draw(stamp.front());
    add(picture);
}
