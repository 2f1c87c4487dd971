#pragma once

#include "classroom/classroompanels.h"
#include "classroom/scene.h"

class ClassTime;
class MsgStrip;

// Where the windows of a class stand, which of them show and which lies on top. One of them can take the
// whole classroom; the others come back when it is restored.
class WindowLayout : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the classroom")
    Q_PROPERTY(bool toolbarShown READ isToolbarShown NOTIFY changed)
    Q_PROPERTY(bool autoHideToolbar MEMBER m_autoHideToolbar NOTIFY changed)
    Q_PROPERTY(int toolbarOrder READ toolbarOrder CONSTANT)
    Q_PROPERTY(QRectF waitingPlace READ waitingPlace NOTIFY changed) // where it says that it does
public:
    enum Order { AboveAll = 100 };
    Q_ENUM(Order)

    static qreal besideTools(qreal width, const QSizeF& classroom); // on whatever side they stand

    WindowLayout(ClassroomPanels& panels, ControlsLayer& controls, MsgStrip& strip, const ClassTime& time);

    void resize(const QSizeF& size);
    void setAspectRatio(bool sixteenNine);
    Q_INVOKABLE void iconArrow_clickHandler(); // slides the drawing toolbar out or in
    void slideToolbarAway();                   // once, unless the user has moved it already
    void leaveToolbar();                       // to whoever may be drawing: it stays where it is
    void showToolbar();                        // to somebody who may draw from now on, unless he put it away
    void restoreAll();
    void videoToTop();
    void mediaToTop();
    void maximizeMedia();
    bool isMediaCovered() const; // it is open, and nobody sees it
    void followScreenShare();
    void show(); // after something in the scene has changed

    Scene scene() const;

signals:
    void changed();

private:
    enum Mover { Nobody, Classroom, User }; // of the drawing toolbar
    struct Cover
    {
        ClassroomPanel* panel;
        double since = std::numeric_limits<double>::lowest(); // in the time of the class
    };

    void follow(LiteWindowBox& window);
    void maximized(LiteWindowBox& window);
    void restored(const LiteWindowBox& window);
    void toTop(const LiteWindowBox& window);
    void stack();
    void moveToolbar(Mover mover);
    void countMessage();

    QRectF normalPlace(const LiteWindowBox& window) const;
    QRectF waitingPlace() const;
    QRectF fullPlace() const { return {4, 4, m_size.width() - 10, m_size.height() - 4}; }
    void arrange();
    void placeMedia();
    void placeScreenShare();
    QRectF noticePlace() const;
    void placeAttendees();
    void rearranged();
    bool isToolbarShown() const { return look(scene()).tools; }
    int toolbarOrder() const { return int(m_docked.size()); }

    ClassroomPanels& m_panels;
    ControlsLayer& m_controls;
    MsgStrip& m_strip;
    const std::array<LiteWindowBox*, 3> m_docked; // they share the classroom, or one takes it whole
    std::vector<Cover> m_covers;                  // what can lie over the board; the latest is the last
    const ClassTime& m_time;
    QSizeF m_size;
    int m_unread = 0;              // messages that came while the chat was covered
    bool m_isBoardChanged = false; // while the chat covered it
    bool m_screenIsShared = false;
    qreal m_videoHeight = 180;
    bool m_autoHideToolbar = false;
    Mover m_toolbarMovedBy = Nobody;
};
