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
    QPointF withinReach(const QPointF& corner) const;
    void stand();

    LiteWindowBox& m_box;
    const EventTarget& m_window;
    std::optional<QPointF> m_place; // once somebody has moved it
    bool m_isDragged = false;       // or will be, once the finger moves
    bool m_isGrasped = false;
    QPointF m_from;
};

} // namespace mediaplayer
