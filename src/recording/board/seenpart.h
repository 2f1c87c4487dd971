#pragma once

#include <QRectF>
#include <vector>

namespace recording {

// The part of a board that people see. It goes to where something happens; nobody needs to know yet how large
// the screen and the pages are.
class SeenPart
{
public:
    // How the paper lies before the eyes.
    struct Sheet
    {
        QSizeF size; // as large as it is shown
        double zoom = 1;
        QRectF paper;      // on it, since turned pages reach beyond that
        double stride = 0; // from one page's top to the next, where there are pages
        double rise = 0;   // how far the class's page reaches above its place
    };

    void begin();
    void bringShapeToView(QPointF point);
    void turnTo(int page, QPointF corner); // what was seen then, as a part of the sheet

    bool follow(const Sheet& sheet);         // to all that happened since the last time; whether it moved
    void moveTo(QPointF corner, QSizeF size) // by hand, or the screen has another size
    {
        m_corner = corner;
        m_size = size;
    }
    // Another screen, which may show the sheet larger or smaller than before.
    void resize(const QSizeF& size, const QSizeF& sheetBefore, const QSizeF& sheet);
    QPointF corner() const { return m_corner; }
    QSizeF size() const { return m_size; }

private:
    struct Step
    {
        QPointF point;
        int page = 0; // 0: the point alone counts
    };
    QPointF after(const Step& step, const Sheet& sheet) const;

    std::vector<Step> m_steps;
    QPointF m_corner;
    QSizeF m_size;
};

} // namespace recording
