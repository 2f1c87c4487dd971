#include "whiteboard/workspace/textedits.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"

using namespace Qt::StringLiterals;

void TextEdits::hear(ShapesOutterContainer& shape)
{
    const QString& type = shape.shapeInfo->shapeType;
    if (type == "text"_L1) {
        shape.on<TextChange>(m_life, [this](const TextChange& event) { textChangeHandler(event.shape); });
        shape.on<ShowProperties>(m_life,
                                 [this](const ShowProperties& event) { showPropertiesForText(event.shape); });
    } else if (type == "textLanguage"_L1) {
        shape.on<TextLanguageChange>(
            m_life, [this](const TextLanguageChange& event) { textChangeHandler(event.shape); });
        shape.on<SelectTextLanguage>(
            m_life, [this](const SelectTextLanguage& event) { selectTextLanguageHandler(event.shape); });
        shape.on<RemoveTextLanguage>(
            m_life, [this](const RemoveTextLanguage& event) { removeTextLanguageHandler(event.shape); });
    }
}

void TextEdits::textChangeHandler(ShapesOutterContainer& box)
{
    ShapeObjectInfo& info = *box.shapeInfo;
    info.shapeRatios = ratios::generate(info.shapeType, *info.startPoint, *info.endPoint, {m_canvas.size()},
                                        info.shapeRatios);
    ShapeRecord record = recordOf(info, m_canvas.host().userId());
    record.index = m_uses.shapes.indexOf(record.uniqueName);
    m_uses.shapes.wrote(m_uses.sender.createShapeFso(u"addTimeStamp"_s, record));
}

void TextEdits::showPropertiesForText(const ShapesOutterContainer& box)
{
    m_uses.selection.showShapeProperty(*box.shapeInfo);
}

void TextEdits::selectTextLanguageHandler(const ShapesOutterContainer& box)
{
    m_uses.selection.clear();
    m_uses.selection.report(u"textLanguage"_s);
    m_uses.shapes.hold(box.name());
    m_uses.shapes.write(box.name());
}

void TextEdits::removeTextLanguageHandler(ShapesOutterContainer& box) { m_uses.edits.remove(box); }
