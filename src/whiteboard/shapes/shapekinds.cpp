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
        {u"rectangle"_s, make<RectangleShape>},
        {u"rhombus"_s, make<RhombusShape>},
        {u"pentagon"_s, make<PentagonShape>},
        {u"ellipse"_s, make<EllipseShape>},
        {u"graph"_s, make<GraphShape>},
        {u"line"_s, make<LineShape>},
        {u"triangle"_s, make<TriangleShape>},
        {u"trapezium"_s, make<TrapeziumShape>},
        {u"parallelogram"_s, make<ParallelogramShape>},
        {u"hexagon"_s, make<HexagonShape>},
        {u"rightarrow"_s, make<RightArrowShape>},
        {u"leftarrow"_s, make<LeftArrowShape>},
        {u"uparrow"_s, make<UpArrowShape>},
        {u"downarrow"_s, make<DownArrowShape>},
        {u"cube"_s, make<CubeShape>},
        {u"cylinder"_s, make<CylinderShape>},
        {u"cone"_s, make<ConeShape>},
        {u"freehand"_s, make<FreehandShape>},
        {u"hl"_s, make<HighLighterShape>},
        {u"eraser"_s, make<EraserShape>},
        {u"group"_s, make<ShapeGroup>},
        {u"content"_s, make<ContentShape>},
        {u"text"_s, make<EnhancedText>},
        {u"textLanguage"_s, make<TextLanguage>},
    };
    auto maker = kinds.value(type);
    if (!maker && type.contains("Smiley"_L1))
        maker = make<SmileyShape>;
    if (!maker)
        return nullptr;
    const ShapePtr shape = maker(context);
    shape->shapeInfo->shapeType = type;
    return shape;
}
