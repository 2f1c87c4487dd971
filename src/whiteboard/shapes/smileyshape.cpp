#include "whiteboard/shapes/smileyshape.h"

#include "skins/ipadembededicon.h"
#include "whiteboard/workspace/ratios.h"

using namespace Qt::StringLiterals;

QString SmileyShape::type() const { return ratios::field(shapeInfo->shapeRatios, 4).toString(); }

void SmileyShape::DrawShape()
{
    const QImage image = IPadEmbededIcon::image(IPadEmbededIcon::smileyFor(shapeInfo->shapeType));
    if (image.isNull())
        return;
    const auto picture = std::make_shared<display::Node>(u"picture"_s); // a child: it covers the frame
    picture->draw(stretched(image));
    add(picture);
}
