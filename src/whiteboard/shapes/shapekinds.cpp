#include "whiteboard/shapes/contentshape.h"
#include "whiteboard/shapes/enhancedtext.h"
#include "whiteboard/shapes/figures.h"
#include "whiteboard/shapes/shapegroup.h"
#include "whiteboard/shapes/smileyshape.h"
#include "whiteboard/shapes/strokes.h"
#include "whiteboard/shapes/textlanguage.h"

#include <QHash>

using namespace Qt::StringLiterals;

namespace {

using Context = std::shared_ptr<ShapeContext>;

template <class Shape>
ShapePtr make(const Context& context)
{
    return std::make_shared<Shape>(context);
}

} // namespace

ShapePtr createShape(const QString& type, const Context& context)
{
    static const QHash<QString, ShapePtr (*)(const Context&)> kinds = {
        {u"line"_s, make<LineShape>},      {u"freehand"_s, make<FreehandShape>},
        {u"hl"_s, make<HighLighterShape>}, {u"eraser"_s, make<EraserShape>},
        {u"group"_s, make<ShapeGroup>},    {u"content"_s, make<ContentShape>},
        {u"text"_s, make<EnhancedText>},   {u"textLanguage"_s, make<TextLanguage>},
    };
    ShapePtr shape;
    if (const drawing::Figure figure = drawing::figure(type))
        shape = std::make_shared<FigureShape>(context, figure);
    else if (const auto maker = kinds.value(type))
        shape = maker(context);
    else if (type.contains("Smiley"_L1))
        shape = make<SmileyShape>(context);
    if (shape)
        shape->shapeInfo->shapeType = type;
    return shape;
}
