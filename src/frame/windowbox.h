#pragma once

#include "frame/litewindowbox.h"
#include "frame/windowboxloader.h"

// A window of a past class. Beyond what all windows do it can be docked beside the board, taken by its edges
// and made a small bar, which may show what is in it.
class WindowBox : public LiteWindowBox
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("whoever owns the window makes it")
    Q_PROPERTY(bool allowMinimize MEMBER allowMinimize NOTIFY changed)
    Q_PROPERTY(bool allowCross MEMBER allowCross NOTIFY changed)
    Q_PROPERTY(bool allowPop MEMBER allowPop NOTIFY changed)
    Q_PROPERTY(bool allowWidthResizer MEMBER allowWidthResizer NOTIFY changed)
    Q_PROPERTY(bool allowHeightResizer MEMBER allowHeightResizer NOTIFY changed)
    Q_PROPERTY(bool allowBottomBar MEMBER allowBottomBar NOTIFY changed)
    Q_PROPERTY(qreal bottomBarHeight MEMBER bottomBarHeight NOTIFY changed)
    Q_PROPERTY(QString iconSource READ iconSource WRITE setIconSource NOTIFY changed)
    Q_PROPERTY(QString iconClass READ iconClass WRITE setIconClass NOTIFY changed)
    Q_PROPERTY(QSizeF minimum MEMBER minimum NOTIFY changed)
    Q_PROPERTY(bool isPoppedIn READ isPoppedIn NOTIFY stateChanged)
    Q_PROPERTY(bool resizable READ isResizable NOTIFY changed)
    Q_PROPERTY(bool minimized READ isMinimized NOTIFY stateChanged)
    Q_PROPERTY(QRectF band READ band NOTIFY bandChanged)
    Q_PROPERTY(double preview READ preview NOTIFY previewChanged)
    Q_PROPERTY(WindowBoxLoader* loader READ loader CONSTANT)
public:
    enum Edge { Left, Right, Top, Bottom, BottomRight };
    Q_ENUM(Edge)

    explicit WindowBox(Scheduler& scheduler, QObject* parent = nullptr);

    // What the owner decides. After changing one of these call update().
    bool allowMinimize = true;
    bool allowCross = true;
    bool allowPop = true;
    bool allowResize = true;
    bool allowWidthResizer = true;
    bool allowHeightResizer = true;
    bool allowBottomBar = false;
    bool allowDoubleClickMaximize = false;
    bool allowSmallMinimizeWindow = false; // a mouse over the small bar shows the content; no window asks yet
    qreal bottomBarHeight = 20;
    QSizeF minimum{400, 300}, maximum{700, 600}; // for the user's hand

    // The picture before the title: a file, or one of the program's own by its name. The later one stays.
    void setIconSource(const QString& address) { setIcon(address, {}); }
    void setIconClass(const QString& name) { setIcon({}, name); }
    const QString& iconSource() const { return m_iconSource; }
    const QString& iconClass() const { return m_iconClass; }

    bool isMinimized() const { return state() == Minimized; }
    bool isPoppedIn() const { return state() == Docked; }
    void setPoppedIn(bool poppedIn) { poppedIn ? dock() : undock(); }
    WindowBoxLoader* loader() { return &m_loader; }

    // The buttons of the title bar.
    Q_INVOKABLE void pressMinimize();
    Q_INVOKABLE void clickMinimize();
    Q_INVOKABLE void pressMaximize();
    Q_INVOKABLE void clickMaximize();
    Q_INVOKABLE void pressPop();
    Q_INVOKABLE void clickPop();
    Q_INVOKABLE void clickCross();
    Q_INVOKABLE void clickTitle();
    Q_INVOKABLE void doubleClickTitle();

    // An edge under the user's hand; positions are those of the window. The band shows the size that it would
    // get: the window takes it when the hand lets go.
    bool isResizable() const { return allowResize && state() == Normal; }
    Q_INVOKABLE void pressEdge(Edge edge);
    Q_INVOKABLE void dragEdge(qreal x, qreal y);
    Q_INVOKABLE void releaseEdge();
    Q_INVOKABLE void cancelEdge();
    const QRectF& band() const { return m_band; }

    Q_INVOKABLE void hover(bool over); // the small bar, or the preview above it
    double preview() const { return m_preview; }

signals:
    void bandChanged();
    void previewChanged();

private:
    QRectF resized(QPointF pointer) const; // without bounds, in the window's own coordinates
    QSizeF bounded(QSizeF size) const;
    void setPreview(double opacity);
    void setIcon(const QString& source, const QString& name);
    void endPreview();

    Scheduler& m_scheduler;
    WindowBoxLoader m_loader;
    QString m_iconSource, m_iconClass;
    std::optional<Edge> m_edge;
    QPointF m_pointer;
    QRectF m_band;
    double m_preview = 0;
    Effect m_showPreview, m_hidePreview;
    Timer m_hoverDelay;
};
