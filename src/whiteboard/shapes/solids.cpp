#include "whiteboard/shapes/solids.h"

void CubeShape::DrawShape()
{
    const double x = ratioX;
    const double y = ratioY;
    QPainterPath faces; // one path, so that no seam shows between them
    faces.addPolygon(QPolygonF{inBox(x, 0), inBox(1, 0), inBox(1 - x, y), inBox(0, y)});
    faces.addPolygon(QPolygonF{inBox(0, y), inBox(0, 1), inBox(1 - x, 1), inBox(1 - x, y)});
    faces.addPolygon(QPolygonF{inBox(1 - x, y), inBox(1, 0), inBox(1, 1 - y), inBox(1 - x, 1)});
    draw(display::Figure{faces, {}, filling()});

    QPainterPath edges; // each once: drawn twice an edge looks bolder than the others
    edges.addPolygon(QPolygonF{inBox(x, 0), inBox(1, 0), inBox(1 - x, y), inBox(0, y)});
    edges.closeSubpath();
    edges.addPolygon(QPolygonF{inBox(0, y), inBox(0, 1), inBox(1 - x, 1), inBox(1 - x, y)});
    edges.addPolygon(QPolygonF{inBox(1, 0), inBox(1, 1 - y), inBox(1 - x, 1)});
    draw(display::Figure{edges, outline()});
}

void CylinderShape::DrawShape()
{
    const double end = ratioY; // height of the round ends
    const auto ellipseFrom = [&](double top) {
        QPainterPath ellipse;
        ellipse.addEllipse(QRectF(inBox(0, top), inBox(1, top + end)).normalized());
        return ellipse;
    };
    draw(display::Figure{ellipseFrom(1 - end), outline(), filling()});

    QPainterPath body;
    body.addRect(QRectF(inBox(0, end / 2), inBox(1, 1 - end / 2)));
    draw(display::Figure{body, {}, filling()});
    QPainterPath sides;
    for (const double x : {0.0, 1.0}) {
        sides.moveTo(inBox(x, end / 2));
        sides.lineTo(inBox(x, 1 - end / 2));
    }
    draw(display::Figure{sides, outline()});

    draw(display::Figure{ellipseFrom(0), outline(), filling()});
}

void ConeShape::DrawShape()
{
    const double height = ratioY; // of the round base
    QPainterPath base;
    base.addEllipse(QRectF(inBox(0, 1 - height), inBox(1, 1)).normalized());
    draw(display::Figure{base, outline(), filling()});

    // The body is never filled: the whole base shows through it.
    QPainterPath sides(inBox(0, 1 - height / 2));
    sides.lineTo(inBox(0.5, 0));
    sides.lineTo(inBox(1, 1 - height / 2));
    draw(display::Figure{sides, outline(), display::colour(0xFFFFFF, 0)});
}
