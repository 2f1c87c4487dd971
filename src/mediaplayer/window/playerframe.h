#pragma once

#include "frame/litewindowbox.h"

namespace mediaplayer {

// Where the player's window stands, the same for everybody: drawn by its own top bar, since it has no title.
// The classroom arranges the windows and follows what is raised on `window`.
class PlayerFrame
{
public:
    PlayerFrame(LiteWindowBox& box, const EventTarget& window);

    bool isShown() const { return m_box.isShown(); }
    void show(); // before all others
    void hide();
    void close(); // the player, here only
    bool isMaximized() const { return m_box.isMaximized(); }
    void setMaximized(bool maximized);
    void reset(); // as before the class

    void setMovable(bool movable);
    void startDrag() { m_isDragged = m_box.allowDrag; }
    void drag(const QPointF& finger);
    bool stopDrag();       // true when it has moved
    QString place() const; // "0.259~0.099": left and top as fractions of the classroom
    void moveTo(const QString& place);

private:
    void letGo();
    void stand();
    QPointF corner() const; // of the whole window
    QPointF withinReach(const QPointF& corner) const;
    QRectF beside(const QPointF& corner) const;

    LiteWindowBox& m_box;
    const EventTarget& m_window;
    const qreal m_boardHead; // of the board's own title bar, whose buttons stay in reach
    std::optional<QPointF>
        m_place;              // of the corner, as a fraction of the classroom, once somebody has moved it
    bool m_isDragged = false; // or will be, once the finger moves
    std::optional<QPointF> m_grip; // from the corner to the finger
    QPointF m_begin, m_corner;     // while the finger moves it
    QRectF m_from;
    Lifetime m_life;
};

} // namespace mediaplayer
