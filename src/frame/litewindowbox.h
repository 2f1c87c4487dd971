#pragma once

#include "base/events.h"
#include "frame/effect.h"
#include "frame/litewindowboxevent.h"

#include <QObject>
#include <QRectF>
#include <QtQml/qqmlregistration.h>

// The frame of a window, of a class or of its recording: where it stands, and how it is dragged, maximized,
// minimized and restored. Whoever owns the window places it and answers the events; WindowFrame.qml shows it.
class LiteWindowBox : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("whoever owns the window makes it")
    Q_PROPERTY(QRectF rectangle READ rectangle NOTIFY moved)
    Q_PROPERTY(qreal opacity READ opacity NOTIFY moved)
    Q_PROPERTY(bool resizing READ isResizing NOTIFY moved) // on its way to another size
    Q_PROPERTY(bool shown READ isShown NOTIFY shownChanged)
    Q_PROPERTY(int order READ order NOTIFY orderChanged)
    Q_PROPERTY(bool maximized READ isMaximized NOTIFY stateChanged)
    Q_PROPERTY(bool toggleSelected READ isToggleSelected NOTIFY stateChanged)
    Q_PROPERTY(bool allowDrag MEMBER allowDrag NOTIFY changed)
    Q_PROPERTY(bool allowMaximize MEMBER allowMaximize NOTIFY changed)
    Q_PROPERTY(bool allowShadow MEMBER allowShadow NOTIFY changed)
    Q_PROPERTY(bool loaderVisible MEMBER loaderVisible NOTIFY changed)
    Q_PROPERTY(QString titleText MEMBER titleText NOTIFY changed)
    Q_PROPERTY(qreal topBarHeight MEMBER topBarHeight NOTIFY changed)
public:
    enum State { Normal, Maximized, Minimized, Docked }; // docked: its owner has given it a fixed place

    explicit LiteWindowBox(Scheduler& scheduler, QObject* parent = nullptr);

    // What the owner decides. After changing one of these call update().
    bool allowDrag = true;
    bool allowMaximize = true;
    bool usePredefinedMethods = true; // the toggle moves the window itself; otherwise only the state changes
    bool allowShadow = false;
    bool loaderVisible = true; // until the window has its content
    QString titleText = QStringLiteral("Title");
    qreal topBarHeight = 20; // 0: a window without one
    QRectF onMaximize{0, 0, 640, 480};
    QRectF onMinimize{0, 0, 150, 20};
    QRectF restoreCoordinates{0, 0, 400, 300};
    void update() { emit changed(); }

    State state() const { return m_state; }
    QString currentWindowState() const; // a docked one counts as "normal"
    bool isMaximized() const { return m_state == Maximized; }
    bool isToggleSelected() const { return m_toggleSelected; }
    void selectToggle(bool on);
    QRectF rectangle() const { return m_rectangle; }
    qreal opacity() const { return m_opacity; }
    bool isResizing() const { return m_resize.isPlaying() || m_resizeEnd.active(); }
    bool isShown() const { return m_shown; }
    int order() const { return m_order; }
    void setOrder(int order);

    // A part of a window that the user can drag always stays where he can grasp it.
    void setSurroundings(const QSizeF& size);
    const QSizeF& surroundings() const { return m_surroundings; }

    // Restores a window that is maximized, and takes a minimized one back where it was. All three also take
    // it out of its dock.
    void maximizeWindow();
    void minimizeWindow();
    void restoreWindow();
    void dock();                         // whatever the user's hand is doing with it
    void undock();                       // it stays where it is until its owner places it
    void place(const QRectF& rectangle); // at once, or as the new end of a move that is under way
    void setWindowXAndY(qreal x, qreal y);
    void setWindowWidthAndHeight(qreal width, qreal height);
    // In one direction alone; nobody asks for it yet.
    void setWindowX(qreal x) { setWindowXAndY(x, m_rectangle.y()); }
    void setWindowY(qreal y) { setWindowXAndY(m_rectangle.x(), y); }
    void setWindowWidth(qreal width) { setWindowWidthAndHeight(width, m_rectangle.height()); }
    void setWindowHeight(qreal height) { setWindowWidthAndHeight(m_rectangle.width(), height); }

    void fadeInEffect();
    void showWindowBox() { setShown(true); }
    void hideWindowBox() { setShown(false); }
    void setShown(bool shown);

    // The user's hand on the title bar; positions are those of the surroundings.
    Q_INVOKABLE void pressTitle(qreal x, qreal y);
    Q_INVOKABLE void dragTitle(qreal x, qreal y);
    Q_INVOKABLE void releaseTitle();
    Q_INVOKABLE void pressToggle();
    Q_INVOKABLE void clickToggle();

signals:
    void moved();
    void shownChanged();
    void orderChanged();
    void stateChanged();
    void changed();

protected:
    QRectF withinReach(QRectF rectangle) const;

private:
    bool canDrag() const { return allowDrag && m_state == Normal; }
    void glideTo(const QRectF& rectangle);
    void setState(State state);
    void resizeEnded();
    void letGo();

    Scheduler& m_scheduler;
    QRectF m_rectangle{0, 0, 400, 300};
    qreal m_opacity = 1;
    bool m_shown = true;
    int m_order = 0;
    State m_state = Normal;
    State m_previousState = Normal;
    bool m_toggleSelected = false;
    QSizeF m_surroundings;         // none: the window may go anywhere
    std::optional<QPointF> m_grip; // from the window's corner to the finger that drags it
    Effect m_move, m_resize, m_fade;
    Timer m_resizeEnd;
};
