#pragma once

#include "classroom/classroompanels.h"
#include "classroom/layerorder.h"

class MsgStrip;

// Where the windows of a class stand, which of them show and which lies on top. One of them can take the
// whole classroom; the others come back when it is restored.
class WindowLayout : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the classroom")
    Q_PROPERTY(bool toolbarShown MEMBER m_toolbarShown NOTIFY changed)
    Q_PROPERTY(bool autoHideToolbar MEMBER m_autoHideToolbar NOTIFY changed)
    Q_PROPERTY(int toolbarOrder READ toolbarOrder NOTIFY changed)
public:
    static constexpr qreal rightPanelWidth = 244;
    enum Order { AboveAll = 100 }; // of what the user has opened beside the class
    Q_ENUM(Order)

    static QSizeF mediaSize(const QSizeF& classroom); // unless somebody has pushed the player aside

    WindowLayout(ClassroomPanels& panels, ControlsLayer& controls, MsgStrip& strip);

    void resize(const QSizeF& size);
    void setAspectRatio(bool sixteenNine);
    Q_INVOKABLE void iconArrow_clickHandler(); // slides the drawing toolbar out or in
    void slideToolbarAway();                   // once, unless the user has moved it already
    void showToolbar();                        // to somebody who may draw from now on
    void restoreAll();
    void videoToTop();
    void mediaToTop();
    void maximizeMedia();
    void followScreenShare();
    void showVideoIfAny(); // after the number of cameras has changed

    // What the control bar offers while one window hides the others; it resets them.
    int chatMessageCount = 0; // received while the chat was covered
    bool isWbMax = false;     // the chat is covered
    bool isChatMax = false;   // the board changed while the chat covered it
    void update() { emit changed(); }

signals:
    void changed();

private:
    void follow(LiteWindowBox& window);
    void maximized(LiteWindowBox& window);
    void restored(const LiteWindowBox& window);
    void showOnly(LiteWindowBox& window);
    void showAll();
    void showAllBesideScreenShare();
    void countMessage();

    QRectF normalPlace(const LiteWindowBox& window) const;
    QRectF fullPlace() const { return {4, 4, m_size.width() - 10, m_size.height() - 4}; }
    void arrange();
    void placeMedia();
    void placeScreenShare();
    void publishOrder();
    int toolbarOrder() const { return m_order.indexOf(LayerOrder::tools); }

    ClassroomPanels& m_panels;
    ControlsLayer& m_controls;
    MsgStrip& m_strip;
    const std::array<LiteWindowBox*, 3> m_docked; // they share the classroom, or one takes it whole
    LayerOrder m_order;
    QSizeF m_size;
    bool m_screenIsShared = false;
    qreal m_videoHeight = 180;
    bool m_toolbarShown = true;
    bool m_autoHideToolbar = false;
    bool m_toolbarWasMoved = false;
};
